// Shows on the ground where a player aims: a sector of a circle, as wide as the weapon's spread, that fades
// towards the player.
shader Scene/Aim
queue 2950
tag RenderType Transparent
color _Color 1 1 1 1
float _Angle 360  // width of the sector in degrees

pass
blend alpha
depth test
cull none
offset -2
fragment
vec4 Fragment() {
  vec2 way = uv * 2.0 - 1.0;
  float far = length(way);
  if (far > 1.0 || degrees(abs(atan(way.x, way.y))) > _Angle * 0.5) discard;
  return vec4(_Color.rgb, _Color.a * far);
}
