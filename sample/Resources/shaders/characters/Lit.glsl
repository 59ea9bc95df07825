// Returns the lit colour of a character. Scripts darken single characters by `_Eom` and turn them grey by
// `_GRAY`. `_BrightForColorMask` darkens all characters behind a window of the interface.
vec4 Lit() {
  vec4 c = MainTex() * _Color;
  c.rgb *= Light() * _BrightForColorMask * _Brightness * _Eom.rgb;
#ifdef _GRAY
  c.rgb = vec3(Grey(c.rgb));
#endif
  return c;
}
