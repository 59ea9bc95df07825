// Mixes in `_GlowColor`, by which a character lights up for a moment when it is hit.
vec4 Flashing(vec4 c) { return vec4(mix(c.rgb, _GlowColor.rgb, _GlowColor.a * 0.6), c.a); }
