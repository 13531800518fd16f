/** Where the result of a captcha would travel. Questions are asked without one, and the service wants the headers. */
export const captchaHeaders = { Challenge: '', Seccode: '', Validate: '' }
