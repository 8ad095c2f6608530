const userAgent = navigator.userAgent.toLowerCase()

export const isMobile = /mobile|android/.test(userAgent)
export const isTablet = userAgent.includes('ipad')

if (!/applewebkit|safari/.test(userAgent)) alert('You are using an unsupported browser.')
