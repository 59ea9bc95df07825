vec4 Lit() {
  vec4 c = MainTex() * _Color;
  return vec4(c.rgb * Light() * _BrightForColorMask, c.a);
}
