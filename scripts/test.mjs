import { installMediaServer, installPackages, installWebKit, run } from './install.mjs'

// Every check of the project, from the quickest to the slowest.
installPackages()
run('npm', ['run', '--silent', 'browsers'])
run('npm', ['run', '--silent', 'types'])
run('npm', ['run', '--silent', 'lint'])
installMediaServer()
run('npm', ['run', '--silent', 'unit'])
installWebKit()
run('npm', ['run', '--silent', 'journeys'])
