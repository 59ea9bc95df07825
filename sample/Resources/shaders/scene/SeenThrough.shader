// Scenery that hides the player from the camera, drawn transparent. The first pass writes only depth, so that
// surfaces inside an object stay hidden. Queue 3100 comes after the effects, so that effects behind the
// object stay visible.
shader Custom/OcclusionTransparent
queue 3100
tag RenderType Transparent
texture _MainTex white
color _Color 1 1 1 1
global color _SceneColor 1 1 1 1

pass
color off
fragment
vec4 Fragment() {
  if (MainTex().a < 0.5) discard;
  return vec4(0.0);
}

pass
blend alpha
depth test
fragment
vec4 Fragment() {
  vec4 c = MainTex();
  if (c.a < 0.5) discard;  // holes between leaves
  return vec4(c.rgb * _Color.rgb * Light() * _SceneColor.rgb, _Color.a);
}
