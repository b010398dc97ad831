/** "sandbox" is the tax authority's developer portal: any one-time password, and a fixed certificate. */
export type ZATCAEnvironment = 'sandbox' | 'simulation' | 'production'
