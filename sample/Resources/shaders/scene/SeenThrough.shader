// Scenery between the camera and its hero. The depth comes first, so that inner faces don't show.
shader Custom/OcclusionTransparent
queue 2900
tag RenderType Transparent
texture _MainTex white
color _Color 1 1 1 1
global color _SceneColor 1 1 1 1

pass
color off
fragment
vec4 Fragment() { return vec4(0.0); }

pass
blend alpha
depth test
fragment
vec4 Fragment() {
  vec4 c = MainTex();
  return vec4(c.rgb * _Color.rgb * Light() * _SceneColor.rgb, _Color.a);
}
