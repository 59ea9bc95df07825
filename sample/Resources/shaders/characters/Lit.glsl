// Scripts darken and grey single characters; a window of the interface darkens all of them.
vec4 Lit() {
  vec4 c = MainTex() * _Color;
  c.rgb *= Light() * _BrightForColorMask * _Brightness * _Eom.rgb;
#ifdef _GRAY
  c.rgb = vec3(Grey(c.rgb));
#endif
  return c;
}
