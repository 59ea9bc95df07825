/*
 * Plays the cells of a texture sheet as an animation by moving the part of `_MainTex` that a
 * material shows. `CalcTextureSize` sets how large that part is, and `ApplyOffset` where it lies
 * for the current `index_`. `Play` restarts the routine `UpdateTiling`, which advances `index_`
 * until a single pass is done, or without end if `_playOnce` is off.
 */
#include "interface/materials/AnimateTiledTextureSheet.h"

#include "engine/SceneObject.h"
#include "engine/base/Log.h"

namespace interface {

using engine::Log;
using engine::Material;

void AnimateTiledTextureSheet::Describe(engine::TypeBuilder<AnimateTiledTextureSheet>& type) {
  using Self = AnimateTiledTextureSheet;
  type.Base<Component>();
  type.Fields<&Self::_columns, &Self::_rows, &Self::_scale, &Self::_offset, &Self::_buffer,
              &Self::_framesPerSecond, &Self::_playOnce, &Self::_disableUponCompletion, &Self::_enableEvents,
              &Self::_playWhenEnabled, &Self::_newMaterialInstance>();
}

void AnimateTiledTextureSheet::OnCreated() {
  auto* const renderer = GetComponent<engine::Renderer>();
  ChangeMaterial(renderer ? renderer->GetSharedMaterial() : nullptr, _newMaterialInstance);
}

void AnimateTiledTextureSheet::OnEnabled() {
  CalcTextureSize();
  if (_playWhenEnabled) Play();
}

Material* AnimateTiledTextureSheet::GetMaterial() const {
  if (materialInstance_) return materialInstance_.get();
  auto* const renderer = GetComponent<engine::Renderer>();
  return renderer ? renderer->GetMaterial() : nullptr;
}

void AnimateTiledTextureSheet::ChangeMaterial(Material* newMaterial, bool newInstance) {
  auto* const renderer = GetComponent<engine::Renderer>();
  if (!renderer) return;
  auto instance = newInstance && newMaterial ? newMaterial->Copy() : nullptr;
  // Give the renderer the new material before the next line releases the old copy, so that it
  // isn't left with a destroyed one.
  renderer->SetMaterial(instance ? instance.get() : newMaterial);
  materialInstance_ = std::move(instance);
  CalcTextureSize();
}

void AnimateTiledTextureSheet::CalcTextureSize() {
  const auto part = [](int32_t cells, float scale, float buffer) {
    // Four columns with scale 1 and buffer 0.01 give 1 / 4 - 0.01 = 0.24. A scale of 0 shows the
    // full extent.
    return scale == 0 ? 1 : 1 / static_cast<float>(std::max(cells, 1)) / scale - buffer;
  };
  textureSize_ = {part(_columns, _scale.x, _buffer.x), part(_rows, _scale.y, _buffer.y)};
  if (Material* const material = GetMaterial()) material->SetTextureScale("_MainTex", textureSize_);
}

// ---- Playing

void AnimateTiledTextureSheet::Play() {
  // Two routines at once would both advance `index_`.
  playing_.Stop();
  if (auto* const renderer = GetComponent<engine::Renderer>()) renderer->SetEnabled(true);
  // `ApplyOffset` gives row 0 the offset 0, while the rows after it go down from 1 - 1 / rows. A
  // pass therefore begins at row 1 and ends with row 0.
  index_ = _rows > 1 ? _columns : 0;
  playing_ = StartRoutine(UpdateTiling(), "updateTiling");
}

engine::Routine AnimateTiledTextureSheet::UpdateTiling() {
  const int32_t columns = std::max(_columns, 1), all = columns * std::max(_rows, 1);
  int32_t limit = all;
  while (true) {
    if (index_ >= limit) {
      index_ = 0;
      // With 4 columns and 2 rows, a single pass shows cells 4 to 7, wraps to 0 with the limit 4,
      // shows 0 to 3 and stops. With one row the limit is 4 from the start, so the first wrap ends
      // it.
      if (_playOnce && (limit == columns)) break;
      if (_playOnce) limit = columns;
    }
    ApplyOffset();
    ++index_;
    co_await engine::Seconds(_framesPerSecond > 0 ? 1 / _framesPerSecond : 0);
  }
  // Call the callbacks last: they may play the animation again.
  auto* const renderer = GetComponent<engine::Renderer>();
  if (_disableUponCompletion && renderer) renderer->SetEnabled(false);
  if (_enableEvents) callbacks_();
}

void AnimateTiledTextureSheet::ApplyOffset() {
  const int32_t columns = std::max(_columns, 1), row = index_ / columns;
  const float c = static_cast<float>(columns), r = static_cast<float>(std::max(_rows, 1));
  float x = static_cast<float>(index_) / c - static_cast<float>(row);
  float y = 1 - static_cast<float>(row) / r;
  if (y == 1) y = 0;
  // Centre the part in its cell: a width of 0.24 in a cell of 0.25 shifts x by 0.005.
  x += (1 / c - textureSize_.x) / 2;
  y += (1 / r - textureSize_.y) / 2;
  if (Material* const material = GetMaterial())
    material->SetTextureOffset("_MainTex", {x + _offset.x, y + _offset.y});
}

// ---- Callbacks

void AnimateTiledTextureSheet::RegisterCallback(const VoidEvent& callback) {
  // With events off the callback isn't kept, so turning them on later doesn't bring it back.
  if (_enableEvents) return callbacks_.Add(callback);
  Log::Warning(
      "AnimateTiledTexture: You are attempting to register a callback but the events of this object are not "
      "enabled!");
}

void AnimateTiledTextureSheet::UnRegisterCallback(const VoidEvent& callback) {
  if (_enableEvents) {
    callbacks_.Remove(callback);
    return;
  }
  Log::Warning(
      "AnimateTiledTexture: You are attempting to un-register a callback but the events of this object are "
      "not "
      "enabled!");
}

}  // namespace interface
