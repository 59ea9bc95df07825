// The usual shader of widgets.
shader Unlit/Transparent Colored
queue 3000
tag RenderType Transparent
keyword _GRAY
texture _MainTex white

pass
blend alpha
depth test
cull none
fog off
fragment
vec4 Fragment() {
  vec4 c = MainTex() * color;
#ifdef _GRAY
  c.rgb = vec3(Grey(c.rgb));
#endif
  return c;
}
