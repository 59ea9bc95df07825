/*
 * Draws into a context that has no window: checks that its far corner can be read back, that it
 * takes a new size, and that a loss brings a new generation and takes the GL objects away.
 */
#include <GLES3/gl3.h>
#include <gtest/gtest.h>

#include <array>

#include "engine/draw/SurfacelessContext.h"

namespace engine::draw {
namespace {

TEST(SurfacelessContext, HasAScreenThatCanBeResizedAndLost) {
  SurfacelessContext context({16, 8});
  ASSERT_TRUE(context.MakeCurrent());
  const uint32_t generation = context.GetGeneration();
  const auto redAt = [](int x, int y) {
    glClearColor(1, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    std::array<uint8_t, 4> pixel{};
    glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel.data());
    return pixel[0];
  };
  // The last pixel of 16 x 8 shows that the whole size was made.
  EXPECT_EQ(redAt(15, 7), 255);

  context.Resize({40, 30});
  ASSERT_TRUE(context.MakeCurrent());
  EXPECT_EQ(redAt(39, 29), 255);
  EXPECT_EQ(context.GetGeneration(), generation);

  GLuint buffer = 0;
  glGenBuffers(1, &buffer);
  // A generated name only counts as a buffer for glIsBuffer once it was bound.
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  ASSERT_TRUE(glIsBuffer(buffer));
  context.Lose();
  ASSERT_TRUE(context.MakeCurrent());
  EXPECT_NE(context.GetGeneration(), generation);
  EXPECT_FALSE(glIsBuffer(buffer));
}

}  // namespace
}  // namespace engine::draw
