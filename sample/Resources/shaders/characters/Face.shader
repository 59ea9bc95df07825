// Faces. The texture holds all expressions side by side. Where it is transparent, the head behind the face is
// visible.
shader Custom/Character/CharacterFace
queue 2000
tag RenderType Opaque
keyword _GRAY
texture _MainTex white
color _Color 1 1 1 1
color _GlowColor 0 0 0 0
color _Eom 1 1 1 1
float _Brightness 1
global float _BrightForColorMask 1

pass
fragment
#include "Lit.glsl"
#include "Flash.glsl"
vec4 Fragment() {
  vec4 c = Lit();
  if (c.a < 0.5) discard;
  return Flashing(c);
}
