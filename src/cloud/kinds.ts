/** What the screens are opened for. */
export const SPACE_KINDS = ['personal', 'team', 'knowledge'] as const;
export const LIST_MODES = ['space', 'knowledge', 'recent', 'favorites', 'recycle'] as const;
export const RESOURCE_TYPES = ['FOLDER', 'DOCUMENT', 'FILE', 'SPACE', 'KNOWLEDGE'] as const;

export type CloudSpaceKind = (typeof SPACE_KINDS)[number];
export type CloudListMode = (typeof LIST_MODES)[number];
export type CloudResourceType = (typeof RESOURCE_TYPES)[number];
