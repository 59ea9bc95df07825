// Particles of the interface, cut off at the edges of their panel. Used by UIParticle.
shader Custom/QJ/Particles/UIAdditive
queue 3000
tag RenderType Transparent
texture _MainTex white
vector _ClipRange0 0 0 0 0
vector _ClipArgs0 0 0 0 0
float _BrightPow

pass
blend add
depth test
cull none
fog off
fragment
vec4 Fragment() {
  vec4 c = MainTex() * color;
  c.rgb *= max(_BrightPow, 1.0);
  if (_ClipArgs0.w < 0.5) return c;  // the panel doesn't cut anything off
  vec2 inside = (1.0 - abs(world.xy * _ClipRange0.zw + _ClipRange0.xy)) * _ClipArgs0.xy;
  return c * clamp(min(inside.x, inside.y), 0.0, 1.0);
}
