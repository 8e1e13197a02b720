/** Stands in for every component while rules are tested. */
export default {}
