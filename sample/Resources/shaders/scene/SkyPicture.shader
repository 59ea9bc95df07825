// Blends two skies by `_SkyBoxRate`: 0 shows the first one, 1 the second. Each is a panoramic picture.
shader Scene/SkyPicture
queue 1000
tag RenderType Background
texture _MainTex white
texture _SecondTex white
color _Color 1 1 1 1
global float _SkyBoxRate

pass
fog off
fragment
vec4 Fragment() {
  vec3 to = normalize(world);
  vec2 at = vec2(atan(to.x, to.z) / 6.2831853 + 0.5, asin(clamp(to.y, -1.0, 1.0)) / 3.1415927 + 0.5);
  // Always use the full-size texture. At the seam, where `at.x` jumps from 1 to 0, the GPU would choose the
  // smallest version of the texture, and a line would be visible.
  vec4 first = textureLod(_MainTex, at, 0.0) * _Color;
  if (_SkyBoxRate <= 0.0) return first;
  return mix(first, textureLod(_SecondTex, at, 0.0) * _Color, _SkyBoxRate);
}
