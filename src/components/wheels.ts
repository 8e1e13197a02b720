/** How wheels for a day or a time stand on their sheet: rows for a thumb, and none cut in half. */
export const wheels = { optionHeight: 48, visibleOptionNum: 5 }
