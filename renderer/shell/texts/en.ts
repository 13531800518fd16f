/*
 * The English wording of the shared texts. Its type is taken from `zh`, so a key that is missing
 * here, or that `zh` doesn't have, fails the type check.
 */
import type { zh } from './zh'

export const en: typeof zh = {
  btnOk: 'OK',
  btnCancel: 'Cancel',
  submit: 'Submit',
  plsSelect: 'Please select',
  loading: 'Loading...',
  added: 'Added successfully',
  updateDone: 'Modification Done!',
  copyCode: 'Copy Code',
  formulaTooLarge: 'Too large to be drawn as a formula',
  copyDone: 'Copied Successfully',
  serverWrong: 'The server is going wrong.',
  networkError: 'The web seems to go wrong, so please refresh the page for a try.',
  verifyTip: 'Please complete the verification.',
  talkingTip: 'The dialog is in progress, so please try later.',
  newDialog: 'New chat',
}
