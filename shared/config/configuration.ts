/**
 * Every host name, address and key that an installation may want to change. `development` talks to the local service;
 * `production`, and `demonstration` which differs from it in a few sites, stand under reserved example names until an
 * operator fills them in.
 * The host chooses the set (`main/configuration.ts`) and gives the `pages` half to its own pages.
 */
export interface PageConfiguration {
  environment: 'development' | 'production'
  /** Origin that every service path is appended to, without a trailing slash. */
  serviceOrigin: string
  /** The same for the writing editor, whose service has a host of its own. */
  editorOrigin: string
  /** The object store, with a subdomain a region: its pictures are scaled by their addresses. */
  pictureStore: string
  /** The service's web hosts, in this order: main, second, pre-release, development. A host may carry a port. */
  webHosts: [string, string, string, string]
  /** Origins of the neighbouring sites; the names are those of the deployment records. */
  sites: EnvConfig
  /** Web origins of the product, for links that users share. */
  productSites: { zh: string; en: string }
  /** Scripts of outside parties that a page loads when it needs them. */
  scripts: { captcha: string; deviceGuard: string }
  /** Names the product to the maker of the device guard. */
  deviceGuardId: string
  /** Where virtual people speak in films: who the page is to the media server, and whether that is reached by TLS. */
  films: { applicationId: string; userId: string; ssl: boolean; background: string }
  /** A page that shows the HTML it gets as the `code` of a message. It runs in a frame without an identity. */
  codeRunner: string
  documents: {
    userAgreement: string
    privacyPolicy: string
    childrenPrivacy: string
    thirdPartyList: string
    /** Of the maker's open platform, whose accounts the product uses. */
    platformAgreement: string
    platformPrivacy: string
  }
  /** Where plugins can do more than in the chat. */
  pluginSites: { documents: string; translation: string }
  /** Other makers' sites that agents lead to. */
  partners: {
    /** These two get the user's identity. */
    resume: string
    research: string
    chat: string
    /** In its place outside the production environment. */
    demoChat: string
    /** Names the maker of the chat to the service. */
    chatKey: string
  }
  /** Codes under which AI-made documents name who made them and who spreads them. */
  registrations: { producer: string; propagator: string }
  /** Who runs the service, and where the authorities have it on file. */
  operator: { notice: string; filings: [Filing, Filing]; algorithmFiling: Filing }
}

interface Filing {
  text: string
  address: string
}

export interface EnvConfig {
  ENV: 'dev' | 'demo' | 'prod'
  AUTH_SITE: string
  VORNEX: string
  CONSOLE: string
  PASSPORT: string
  MOBILE: string
  API_BASE_URL: string
  CHATFILE_URL: string
  PPTDOWNLOAD_URL: string
  PALLORA: string
  AGENT_URL: string
}

export interface Configuration {
  pages: PageConfiguration
  /** Hosts (and their subdomains) whose requests carry the identity: the main web host, the agents' and the editor's. */
  serviceHosts: string[]
  /** Below it lie files whose addresses bring their own right: requests there may pass unseen. */
  objectStore?: string
  /** Hosts (and their subdomains) that may use camera, microphone and devices without asking. */
  trustedDomains: string[]
  /** Hosts whose scheme-relative script addresses a page loaded from a file would look for on disk. */
  captchaHosts: string[]
  /** The only hosts, by their exact names, from which packages of newer versions come. */
  updateHosts: [string, string, string, string, string, string]
  featureWindows: { research: string; job: string }
  /** Hosts whose pages in those windows may report statistics, in this order: production, pre-release, development. */
  featureHosts: Record<'research' | 'job', [string, string, string]>
  /** Nothing is reported where the address is empty. */
  crashReports: { address: string; publicKey: string }
  statistics: { applicationId: string; applicationKey: string; endpoint: string; verificationKey: string }
  experiments: { address: string; clientKey: string; hashSalt: string }
}

const noOutsideServices: Pick<Configuration, 'crashReports' | 'statistics' | 'experiments'> = {
  crashReports: { address: '', publicKey: '' },
  statistics: { applicationId: '', applicationKey: '', endpoint: '', verificationKey: '' },
  experiments: { address: '', clientKey: '', hashSalt: '' },
}

const updateHosts: Configuration['updateHosts'] = [
  'downloads.ondrel.example',
  'downloads2.ondrel.example',
  'updates.ondrel.example',
  'updates2.ondrel.example',
  'www.ondrel.example',
  'www2.ondrel.example',
]

const featureHosts: Configuration['featureHosts'] = {
  research: ['research.ondrel.example', 'pre.research.ondrel.example', 'dev.research.ondrel.example'],
  job: ['jobs.ondrel.example', 'pre.jobs.ondrel.example', 'dev.jobs.ondrel.example'],
}

const registrations = { producer: '0010000000000000000A000000', propagator: '00100000000000000000A000000' }
const deviceGuardId = 'pq7tnw2xk5rzb9mfe4ajcy8dgh3slv6u'
const filmUser = { applicationId: '3074918265', userId: 'dk7w2qpm' }

/** Everything answered by one local service; `origin` is its address, for example "http://127.0.0.1:8787". */
export function development(origin: string): Configuration {
  const { host } = new URL(origin)
  return {
    pages: {
      environment: 'development',
      serviceOrigin: origin,
      editorOrigin: origin,
      pictureStore: host,
      webHosts: [host, 'www2.ondrel.example', 'pre.ondrel.example', 'dev.ondrel.example'],
      sites: {
        ENV: 'dev',
        AUTH_SITE: `${origin}/sso/`,
        VORNEX: `${origin}/cloud`,
        CONSOLE: `${origin}/console/`,
        PASSPORT: `${origin}/passport`,
        MOBILE: `${origin}/mobile`,
        API_BASE_URL: origin,
        CHATFILE_URL: `${origin}/documents`,
        PPTDOWNLOAD_URL: `${origin}/downloads`,
        PALLORA: `${origin}/slides`,
        AGENT_URL: `${origin}/agents`,
      },
      productSites: { zh: origin, en: origin },
      scripts: { captcha: `${origin}/vendor/captcha.js`, deviceGuard: `${origin}/vendor/device-guard.js` },
      deviceGuardId,
      films: { ...filmUser, ssl: false, background: `${origin}/pictures/stage-5.svg` },
      registrations,
      codeRunner: `${origin}/code-runner`,
      documents: {
        userAgreement: `${origin}/documents/user-agreement`,
        privacyPolicy: `${origin}/documents/privacy`,
        childrenPrivacy: `${origin}/documents/children-privacy`,
        thirdPartyList: `${origin}/documents/third-parties`,
        platformAgreement: `${origin}/cloud/agreement`,
        platformPrivacy: `${origin}/cloud/privacy`,
      },
      pluginSites: { documents: `${origin}/document-site`, translation: `${origin}/translation-site` },
      partners: {
        resume: `${origin}/jobs/entrance`,
        research: `${origin}/research/`,
        chat: `${origin}/chat/d70a5342-3d6c-4ff4-9ef3-6bee890cbd99`,
        demoChat: `${origin}/chat/0bc9ee77-75aa-4aa0-bbb8-4fc6d42f58af`,
        chatKey: 'partner',
      },
      operator: {
        notice: '© Ondrel 本地服务 · 仅供开发与演示',
        filings: [
          { text: 'ICP备案号 00000000', address: `${origin}/documents/icp-filing` },
          { text: '公安备案号 00000000000000', address: `${origin}/documents/police-filing` },
        ],
        algorithmFiling: { text: '算法备案号 000000000000000000000', address: `${origin}/documents/algorithm-filing` },
      },
    },
    serviceHosts: [host],
    objectStore: `${origin}/storage/`,
    trustedDomains: [host],
    captchaHosts: ['static.captcha.example', 'api.captcha.example'],
    updateHosts,
    featureWindows: { research: `${origin}/research/`, job: `${origin}/jobs/entrance` },
    featureHosts,
    ...noOutsideServices,
  }
}

export const production: Configuration = {
  pages: {
    environment: 'production',
    serviceOrigin: 'https://www.ondrel.example',
    editorOrigin: 'https://editor.ondrel.example',
    pictureStore: 'store.ondrel.example',
    webHosts: ['www.ondrel.example', 'www2.ondrel.example', 'pre.ondrel.example', 'dev.ondrel.example'],
    sites: {
      ENV: 'prod',
      AUTH_SITE: 'https://sso.ondrel.example/',
      VORNEX: 'https://cloud.ondrel.example',
      CONSOLE: '//console.ondrel.example/',
      PASSPORT: 'https://passport.ondrel.example',
      MOBILE: 'https://m.ondrel.example',
      API_BASE_URL: 'https://api.ondrel.example',
      CHATFILE_URL: 'https://documents.ondrel.example/openapi',
      PPTDOWNLOAD_URL: 'https://downloads.ondrel.example',
      PALLORA: 'https://slides.ondrel.example',
      AGENT_URL: 'https://agent.ondrel.example',
    },
    productSites: { zh: 'https://www.ondrel.example', en: 'https://en.ondrel.example' },
    scripts: {
      captcha: 'https://static.captcha.example/captcha.js',
      deviceGuard: 'https://static.captcha.example/device-guard.js',
    },
    deviceGuardId,
    films: { ...filmUser, ssl: true, background: 'https://resources.ondrel.example/films/background.png' },
    registrations,
    codeRunner: 'https://resources.ondrel.example/code-runner',
    documents: {
      userAgreement: 'https://www.ondrel.example/documents/user-agreement',
      privacyPolicy: 'https://www.ondrel.example/documents/privacy',
      childrenPrivacy: 'https://www.ondrel.example/documents/children-privacy',
      thirdPartyList: 'https://www.ondrel.example/documents/third-parties',
      platformAgreement: 'https://cloud.ondrel.example/documents/agreement',
      platformPrivacy: 'https://cloud.ondrel.example/documents/privacy',
    },
    pluginSites: {
      documents: 'https://documents.ondrel.example/',
      translation: 'https://translation.ondrel.example/',
    },
    partners: {
      resume: 'https://jobs.ondrel.example/entrance',
      research: 'https://research.ondrel.example/',
      chat: 'https://partner.example/chat/d70a5342-3d6c-4ff4-9ef3-6bee890cbd99',
      demoChat: 'https://demo.partner.example/chat/0bc9ee77-75aa-4aa0-bbb8-4fc6d42f58af',
      chatKey: 'partner',
    },
    operator: {
      notice: '© Ondrel 版权所有',
      filings: [
        { text: 'ICP备案号 00000000', address: 'https://www.ondrel.example/documents/icp-filing' },
        { text: '公安备案号 00000000000000', address: 'https://www.ondrel.example/documents/police-filing' },
      ],
      algorithmFiling: {
        text: '算法备案号 000000000000000000000',
        address: 'https://www.ondrel.example/documents/algorithm-filing',
      },
    },
  },
  serviceHosts: ['www.ondrel.example', 'agent.ondrel.example', 'editor.ondrel.example'],
  trustedDomains: ['www.ondrel.example', 'cloud.ondrel.example', 'ondrel.example'],
  captchaHosts: ['static.captcha.example', 'api.captcha.example'],
  updateHosts,
  featureWindows: { research: 'https://research.ondrel.example/', job: 'https://jobs.ondrel.example/entrance' },
  featureHosts,
  ...noOutsideServices,
}

export const demonstration: Configuration = {
  ...production,
  pages: {
    ...production.pages,
    sites: {
      ...production.pages.sites,
      ENV: 'demo',
      CONSOLE: 'https://pre.console.ondrel.example/',
      API_BASE_URL: 'https://pre.api.ondrel.example',
      PALLORA: 'https://pre.slides.ondrel.example',
      AGENT_URL: 'https://pre.agent.ondrel.example',
    },
  },
}

/**
 * Chooses the set. The environment counts in unpackaged runs only: ONDREL_ENVIRONMENT is "production", "pre" for the
 * demonstration set, or "development" or "test", which share one set; there ONDREL_SERVICE names the service's origin.
 */
export function chooseConfiguration(environment: Record<string, string | undefined>, packaged: boolean): Configuration {
  if (packaged || environment.ONDREL_ENVIRONMENT === 'production') return production
  if (environment.ONDREL_ENVIRONMENT === 'pre') return demonstration
  return development(new URL(environment.ONDREL_SERVICE || 'http://127.0.0.1:8787').origin)
}
