/** The style properties that skins may set. */
export const styleProperties = `
  alignContent alignItems alignSelf aspectRatio backgroundColor borderColor borderRadius borderTopLeftRadius
  borderTopRightRadius borderBottomLeftRadius borderBottomRightRadius borderWidth borderTopWidth borderBottomWidth
  borderLeftWidth borderRightWidth borderStyle color elevation flex flexBasis flexDirection flexGrow flexShrink flexWrap
  fontFamily fontSize fontStyle fontWeight gap rowGap columnGap height width minHeight minWidth maxHeight maxWidth
  justifyContent letterSpacing lineHeight margin marginTop marginBottom marginLeft marginRight marginHorizontal
  marginVertical padding paddingTop paddingBottom paddingLeft paddingRight paddingHorizontal paddingVertical opacity
  overflow position top bottom left right zIndex textAlign textDecorationLine textTransform shadowColor shadowOffset
  shadowOpacity shadowRadius
`
  .trim()
  .split(/\s+/);
