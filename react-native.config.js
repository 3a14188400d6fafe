/** Read by the native builds. An iPhone reads codes itself; there the library would bring Google's. */
module.exports = {
  dependencies: { '@react-native-ml-kit/barcode-scanning': { platforms: { ios: null } } },
};
