/** Switches of `npm start` that say the same as variables of the environment, which not every system's shell can set. */
const VARIABLES = {
  '--service': 'ONDREL_SERVICE',
  '--environment': 'ONDREL_ENVIRONMENT',
  '--chromium': 'CHROMIUM',
  '--mirror': 'ELECTRON_MIRROR',
  '--stand-in': 'DESKTOP_SHELL',
}

/** Moves them from the command line into the environment; the application gets the others. */
exports.takeSwitches = (commandLine, environment) => {
  for (let at = commandLine.length - 1; at > 1; at--) {
    const [name, ...value] = commandLine[at].split('=')
    if (!Object.hasOwn(VARIABLES, name)) continue
    environment[VARIABLES[name]] = name === '--stand-in' ? 'stand-in' : value.join('=')
    commandLine.splice(at, 1)
  }
}
