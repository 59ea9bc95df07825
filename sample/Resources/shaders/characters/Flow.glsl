// Adds a band of light that moves over the surface of a weapon. The program sets the band's look by the
// weapon's star level.
vec4 WithFlow(vec4 c) {
  float off = abs(fract(uv.y - time * _Speed) * 2.0 - 1.0);
  float band = pow(max(1.0 - off, 0.001), _Power2);
  return vec4(c.rgb + mix(_Color4.rgb, _Color3.rgb, band) * (_Power * band), c.a);
}
