// Plants that move in the wind, and bend away from a character at `_Position`. Transparent parts of the
// texture are holes.
shader Scene/Plant
queue 2450
tag RenderType Opaque
texture _MainTex white
color _Color 1 1 1 1
vector _Position 0 -10000 0 0
float _BendRadius 1
float _Wind 0.05
global color _PlanteColor 1 1 1 1

pass
cull none
vertex
void Vertex() {
  // How freely a point of the plant moves. The roots, at `uv.y` 0, stay in place.
  float free = uv.y;
  vec3 away = world - _Position.xyz;
  float near = max(1.0 - length(away) / max(_BendRadius, 0.001), 0.0);
  world.xz += normalize(away.xz + vec2(0.0001)) * (near * free * _BendRadius);
#if DETAIL >= 200
  world.x += sin(time * 2.0 + world.x + world.z) * _Wind * free;
#endif
}

fragment
vec4 Fragment() {
  vec4 c = MainTex() * _Color;
  if (c.a < 0.5) discard;
  return vec4(c.rgb * Light() * _PlanteColor.rgb, 1.0);
}
