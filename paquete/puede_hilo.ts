// Says whether packs can be written here: only workers see the function for it.
postMessage(
  typeof FileSystemFileHandle !== 'undefined' && 'createSyncAccessHandle' in FileSystemFileHandle.prototype,
)
