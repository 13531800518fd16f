import { app } from 'electron'
import { chooseConfiguration } from '../shared/config/configuration'

/** The set in force for this run. */
export const configuration = chooseConfiguration(process.env, app.isPackaged)
