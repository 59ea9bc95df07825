/*
 * Keeps an OpenGL texture for each engine texture, and for render textures also the framebuffers
 * and depth buffers needed to draw into them. Get is the centre: it finds the copy by instance ID,
 * makes it again when the source has changed and updates its sampling; binding a target goes
 * through it too. What is made depends on whether the texture holds pixels set by code, is a
 * render target or comes from an image. A name or count of 0 means that the object doesn't exist
 * yet and is made on demand. SetMaxSize has to be called before the first image is loaded, as the
 * limit starts at 0.
 */
#include "engine/draw/GpuTextures.h"

#include <algorithm>
#include <cstring>

#include "engine/base/Log.h"
#include "engine/draw/PixelImage.h"

namespace engine::draw {
namespace {

// Not every phone can draw into half floats.
bool CanDrawHalfFloats() {
  // Either of the two extensions is enough. Needs a current context.
  GLint count = 0;
  glGetIntegerv(GL_NUM_EXTENSIONS, &count);
  for (GLint i = 0; i < count; ++i) {
    const auto* const name =
        reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, static_cast<GLuint>(i)));
    if (name && (std::string_view(name) == "GL_EXT_color_buffer_float" ||
                 std::string_view(name) == "GL_EXT_color_buffer_half_float"))
      return true;
  }
  return false;
}

}  // namespace

// Creates an empty entry if needed, but nothing on the graphics card. The two casts are kept so
// that later calls needn't repeat them; both stay null for a texture from an image. They are plain
// pointers, valid only as long as the source lives.
GpuTextures::Copy& GpuTextures::Find(const Texture& texture) {
  Copy& copy = copies_[texture.GetInstanceID()];
  if (!copy.source) {
    copy.source = const_cast<Texture*>(&texture);
    copy.pixels = dynamic_cast<const PixelTexture*>(&texture);
    copy.target = dynamic_cast<const RenderTexture*>(&texture);
  }
  return copy;
}

GLuint GpuTextures::Get(const Texture& texture) {
  Copy& copy = Find(texture);
  // Pixels are compared by version, render targets by size and format. A texture from an image is
  // never outdated, so it is loaded once.
  const bool outdated = (copy.pixels && copy.version != copy.pixels->GetVersion()) ||
                        (copy.target && (copy.width != texture.width || copy.height != texture.height ||
                                         copy.hdr != copy.target->hdr));
  if (copy.texture == 0 || outdated) Make(texture, copy);
  // Packs both modes into one number to compare: filter 2 and wrap 1 give 5. The initial -1
  // matches no such pair, so a new copy gets its sampling set.
  const int32_t sampling =
      static_cast<int32_t>(texture.filterMode) * 2 + static_cast<int32_t>(texture.wrapMode);
  if (copy.sampling != sampling) {
    glBindTexture(GL_TEXTURE_2D, copy.texture);
    SetSampling(texture, copy);
    copy.sampling = sampling;
  }
  return copy.texture;
}

void GpuTextures::Make(const Texture& texture, Copy& copy) {
  // The name is kept when the content is made again, so sampling set earlier still holds.
  if (copy.texture == 0) glGenTextures(1, &copy.texture);
  glBindTexture(GL_TEXTURE_2D, copy.texture);
  if (copy.pixels) {
    LoadPixels(*copy.pixels, copy);
  } else if (copy.target) {
    MakeTarget(*copy.target, copy);
  } else {
    LoadImage(texture, copy);
  }
}

void GpuTextures::LoadImage(const Texture& texture, Copy& copy) {
  // This white pixel remains if there is no image or if reading it throws.
  PixelImage picture{1, 1, {255, 255, 255, 255}};
  try {
    if (texture.image) picture = ReadPicture(texture.image->GetText());
  } catch (const std::exception& error) {
    Log::Error("The texture {0} cannot be drawn: {1}", texture.name, error.what());
  }
  if (std::max(picture.width, picture.height) > maxSize_) {
    Log::Warning("The texture {0} is drawn with fewer pixels: {1} x {2} are more than this device allows",
                 texture.name, picture.width, picture.height);
    while (std::max(picture.width, picture.height) > maxSize_) picture = Halve(picture);
  }
  // The size after reduction, which can be smaller than the texture's own.
  copy.width = picture.width;
  copy.height = picture.height;
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture.width, picture.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
               picture.rgba.data());
}

void GpuTextures::LoadPixels(const PixelTexture& texture, Copy& copy) {
  const std::span<const uint8_t> pixels = texture.GetPixels();
  const bool alpha = texture.GetFormat() == PixelTexture::Format::Alpha;
  const auto row = static_cast<size_t>(texture.width) * (alpha ? 1 : 4);
  const GLenum format = alpha ? GL_RED : GL_RGBA;
  // Rows are packed without gaps. With the default alignment of 4, OpenGL would expect a row of 5
  // alpha pixels to take 8 bytes.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  // New storage has undefined content, so the rows written below must then cover the whole
  // texture.
  if (copy.width != texture.width || copy.height != texture.height) {
    glTexImage2D(GL_TEXTURE_2D, 0, alpha ? GL_R8 : GL_RGBA8, texture.width, texture.height, 0, format,
                 GL_UNSIGNED_BYTE, nullptr);
  }
  const auto [first, count] = texture.GetRowsSince(copy.version);
  // OpenGL expects the bottom row first.
  static std::vector<uint8_t> turned;
  // The buffer is shared by all calls and keeps its memory between them.
  turned.resize(static_cast<size_t>(count) * row);
  // With first 2 and count 3, `end` is 5, so source rows 4, 3 and 2 are copied in this order. The
  // check of `row` avoids indexing an empty buffer when the width is 0.
  for (size_t y = 0, end = static_cast<size_t>(first + count); y < static_cast<size_t>(count) && row > 0; ++y)
    std::memcpy(&turned[y * row], &pixels[(end - 1 - y) * row], row);
  // Rows count from the bottom here: for height 10, first 2 and count 3, writing starts at row 5,
  // which is source row 4 counted from the top.
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture.height - first - count, texture.width, count, format,
                  GL_UNSIGNED_BYTE, turned.data());
  if (alpha) {
    // Shaders then read white with the stored byte as alpha.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, GL_ONE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, GL_ONE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_ONE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
  }
  // Recorded last, because the steps above compare with the old size and version.
  copy.width = texture.width;
  copy.height = texture.height;
  copy.version = texture.GetVersion();
}

namespace {

// The device is asked once, at the first call, and the answer is kept.
bool HoldsHalfFloats(const RenderTexture& texture) {
  static const bool halfFloats = CanDrawHalfFloats();
  return texture.hdr && halfFloats;
}

}  // namespace

void GpuTextures::MakeTarget(const RenderTexture& texture, Copy& copy) {
  const bool hdr = HoldsHalfFloats(texture);
  glTexImage2D(GL_TEXTURE_2D, 0, hdr ? GL_RGBA16F : GL_RGBA8, std::max(texture.width, 1),
               std::max(texture.height, 1), 0, GL_RGBA, hdr ? GL_HALF_FLOAT : GL_UNSIGNED_BYTE, nullptr);
  // These are the requested values, not the ones used: size 0 is stored though 1 is allocated, and
  // `hdr` even if half floats are unavailable. Otherwise Get would see a difference and make the
  // target again at each call.
  copy.width = texture.width;
  copy.height = texture.height;
  copy.hdr = texture.hdr;
  // Delete the framebuffer too, as it would keep the old depth buffer, which has the old size.
  if (copy.framebuffer != 0) glDeleteFramebuffers(1, &copy.framebuffer);
  if (copy.depth != 0) glDeleteRenderbuffers(1, &copy.depth);
  // Zero lets BindTarget create both again in the new size.
  copy.framebuffer = copy.depth = 0;
  Free(copy.samples);
}

// Works on the texture that is bound, so the caller binds it first.
void GpuTextures::SetSampling(const Texture& texture, Copy& copy) {
  const bool smooth = texture.filterMode != Texture::Filter::Point;
  // Only textures from content files get mipmaps.
  const bool smaller = texture.filterMode == Texture::Filter::Trilinear && !copy.pixels && !copy.target;
  if (smaller) glGenerateMipmap(GL_TEXTURE_2D);
  const GLint wrap = texture.wrapMode == Texture::Wrap::Clamp || copy.target ? GL_CLAMP_TO_EDGE : GL_REPEAT;
  // Trilinear without mipmaps falls back to linear, since a mipmap filter would leave a texture
  // without the smaller levels incomplete.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                  smaller  ? GL_LINEAR_MIPMAP_LINEAR
                  : smooth ? GL_LINEAR
                           : GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

// Searches by exact colour and keeps each texture until Clear or Forget; Sweep leaves them alone.
// Parts are clamped to 0 to 1, so 1.5 is stored as 255.
GLuint GpuTextures::GetPlain(Vector4 color) {
  for (const auto& [known, texture] : plain_) {
    if (known == color) return texture;
  }
  const auto byte = [](float part) { return static_cast<uint8_t>(Clamp01(part) * 255 + 0.5f); };
  const uint8_t pixel[] = {byte(color.x), byte(color.y), byte(color.z), byte(color.w)};
  GLuint texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
  // Use linear filters like most textures, or drivers would compile another variant of the program.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  plain_.emplace_back(color, texture);
  return texture;
}

void GpuTextures::BindTarget(const RenderTexture& texture, bool depth) {
  // Comes first, because Get may make the target again and thereby drop the framebuffer and depth
  // checked below.
  const GLuint id = Get(texture);
  Copy& copy = copies_[texture.GetInstanceID()];
  if (copy.framebuffer == 0) {
    glGenFramebuffers(1, &copy.framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, copy.framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, id, 0);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, copy.framebuffer);
  // Depth is added at the first request and then stays attached, even for calls without `depth`.
  // Its size is clamped like that of the colour texture, so that they match.
  if (depth && copy.depth == 0) {
    glGenRenderbuffers(1, &copy.depth);
    glBindRenderbuffer(GL_RENDERBUFFER, copy.depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, std::max(texture.width, 1),
                          std::max(texture.height, 1));
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, copy.depth);
  }
}

void GpuTextures::DropDepth(const RenderTexture& texture) {
  BindTarget(texture, false);
  constexpr GLenum kDepth = GL_DEPTH_STENCIL_ATTACHMENT;
  // Affects the bound framebuffer. Depth and stencil are undefined afterwards, while the colour
  // stays.
  glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &kDepth);
}

void GpuTextures::BindSamples(const RenderTexture& texture) {
  // Brings the copy up to date, which drops samples of an old size, and ensures that Resolve has a
  // framebuffer to copy into.
  BindTarget(texture, false);
  Samples& samples = copies_[texture.GetInstanceID()].samples;
  // Needs `antiAliasing` above 0, as a count of 0 stands for no second target. The requested count
  // is stored, not the reduced one: if 8 are requested and 4 possible, 4 are used, but the next
  // call still finds 8 and keeps the buffers.
  if (samples.count != texture.antiAliasing) {
    Free(samples);
    samples.count = texture.antiAliasing;
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    const auto make = [&](GLuint& buffer, GLenum format, GLenum place) {
      glGenRenderbuffers(1, &buffer);
      glBindRenderbuffer(GL_RENDERBUFFER, buffer);
      glRenderbufferStorageMultisample(GL_RENDERBUFFER, std::min(samples.count, most), format,
                                       std::max(texture.width, 1), std::max(texture.height, 1));
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    glGenFramebuffers(1, &samples.framebuffer);
    // Must be bound before `make`, which attaches each buffer to the bound framebuffer.
    glBindFramebuffer(GL_FRAMEBUFFER, samples.framebuffer);
    // The format has to equal the texture's, or OpenGL ES refuses to resolve the samples.
    make(samples.color, HoldsHalfFloats(texture) ? GL_RGBA16F : GL_RGBA8, GL_COLOR_ATTACHMENT0);
    make(samples.depth, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, samples.framebuffer);
}

// Relies on BindSamples having made both framebuffers. Source and destination rectangles are the
// same, as OpenGL ES demands when it resolves samples.
void GpuTextures::Resolve(const RenderTexture& texture, int32_t x, int32_t y, int32_t width, int32_t height) {
  const Copy& copy = copies_[texture.GetInstanceID()];
  glBindFramebuffer(GL_READ_FRAMEBUFFER, copy.samples.framebuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, copy.framebuffer);
  glBlitFramebuffer(x, y, x + width, y + height, x, y, x + width, y + height, GL_COLOR_BUFFER_BIT,
                    GL_NEAREST);
  glBindFramebuffer(GL_FRAMEBUFFER, copy.framebuffer);
}

void GpuTextures::CopyFrom(const RenderTexture* source, int32_t x, int32_t y, int32_t width, int32_t height,
                           const RenderTexture& texture) {
  if (source) BindTarget(*source, false);
  const GLuint from = source ? copies_[source->GetInstanceID()].framebuffer : 0;
  // BindTarget binds for reading and drawing, so the source is bound for reading only after it.
  // Framebuffer 0 is the screen.
  BindTarget(texture, false);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  // The scissor test would cut what is copied.
  glDisable(GL_SCISSOR_TEST);
  // Not glCopyTexSubImage2D: that can't copy from a screen without alpha.
  glBlitFramebuffer(x, y, x + width, y + height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  // The test is on after this call, whatever it was before.
  glEnable(GL_SCISSOR_TEST);
}

bool GpuTextures::CopyToTarget(const RenderTexture& texture, int32_t x, int32_t y, int32_t width,
                               int32_t height) {
  // Uses `find` so that no entry is created for a texture that was never used. GL_SAMPLES belongs
  // to the bound target, as OpenGL ES can't copy this way into one with several samples.
  const auto found = copies_.find(texture.GetInstanceID());
  GLint samples = 0;
  glGetIntegerv(GL_SAMPLES, &samples);
  if (found == copies_.end() || found->second.framebuffer == 0 || found->second.hdr || samples > 0)
    return false;
  const bool same = texture.width == width && texture.height == height;
  // Changes only what is read, so the caller's target stays bound for drawing.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, found->second.framebuffer);
  glBlitFramebuffer(0, 0, texture.width, texture.height, x, y, x + width, y + height, GL_COLOR_BUFFER_BIT,
                    same || texture.filterMode == Texture::Filter::Point ? GL_NEAREST : GL_LINEAR);
  return true;
}

void GpuTextures::Free(Samples& samples) {
  if (samples.count == 0) return;
  glDeleteFramebuffers(1, &samples.framebuffer);
  glDeleteRenderbuffers(1, &samples.color);
  glDeleteRenderbuffers(1, &samples.depth);
  // The reset prevents a second deletion and makes BindSamples start anew.
  samples = {};
}

void GpuTextures::Free(const Copy& copy) {
  // Works on a duplicate, because the other overload resets what it gets. `copy` itself keeps its
  // old names, so callers must drop the entry afterwards.
  Samples samples = copy.samples;
  Free(samples);
  if (copy.framebuffer != 0) glDeleteFramebuffers(1, &copy.framebuffer);
  if (copy.depth != 0) glDeleteRenderbuffers(1, &copy.depth);
  if (copy.texture != 0) glDeleteTextures(1, &copy.texture);
}

void GpuTextures::Sweep() {
  std::erase_if(copies_, [](const auto& entry) {
    if (entry.second.source) return false;
    Free(entry.second);
    return true;
  });
}

void GpuTextures::Clear() {
  for (const auto& [id, copy] : copies_) Free(copy);
  // Sweep never reaches these, as they have no source texture that could be destroyed.
  for (const auto& [color, texture] : plain_) glDeleteTextures(1, &texture);
  Forget();
}

void GpuTextures::Forget() {
  copies_.clear();
  plain_.clear();
}

}  // namespace engine::draw
