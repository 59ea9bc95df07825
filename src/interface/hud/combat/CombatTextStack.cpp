/*
 * Shows short texts that wait, rise and fade, and reuses their labels. A new number is either
 * added to a recent one or, like any other text, goes through `Show`, which takes an entry from
 * `mUnused_` or creates one and inserts it into `mList_` by the time at which it starts to move.
 * Each late frame `Move` animates the entries, finished ones return to `mUnused_`, and `Stack`
 * then sets the heights. `Stack` relies on that order, both of the calls and of the list.
 */
#include "interface/hud/combat/CombatTextStack.h"

#include <algorithm>

#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/ui/Localization.h"

namespace interface {

using engine::Curve;
using engine::Vector3;

namespace {

// Seconds after a tick until the fighter on the screen has reached its simulated position.
constexpr double kArrival = 0.1;
// Distance in units. A fighter that moves further than this within `kArrival` was moved to another place:
// none runs so fast.
constexpr float kJump = 2;

// Both keys get the slope of the connecting line as tangent, which makes the curve straight: from
// (0, 0) to (3, 40) it passes 20 at 1.5 s. The two times must differ, since their difference is a
// divisor.
Curve Line(float fromTime, float from, float toTime, float to) {
  const float slope = (to - from) / (toTime - fromTime);
  return Curve({{fromTime, from, slope, slope}, {toTime, to, slope, slope}});
}

// Negative numbers bring their own sign, others get a plus: 12.4 becomes "+12" and -3.6 becomes
// "-4". Halves go to the even neighbour, so 2.5 becomes "+2".
std::string NumberText(float value) {
  const auto number = engine::TruncateTo<int64_t>(engine::RoundHalfEven(value));
  return engine::Format(value < 0 ? "{0}" : "+{0}", number);
}

}  // namespace

CombatTextStack::CombatTextStack()
    : offsetCurve(Line(0, 0, 3, 40)), alphaCurve(Line(1, 1, 3, 0)), scaleCurve(Line(0, 0, 0.25f, 1)) {}

void CombatTextStack::Describe(engine::TypeBuilder<CombatTextStack>& type) {
  using Self = CombatTextStack;
  type.Base<Component>()
      .Fields<&Self::font, &Self::bitmapFont, &Self::trueTypeFont, &Self::fontSize, &Self::pivot,
              &Self::fontStyle, &Self::applyGradient, &Self::gradientTop, &Self::gradienBottom, &Self::effect,
              &Self::effectColor, &Self::offsetCurve, &Self::alphaCurve, &Self::scaleCurve,
              &Self::followTarget, &Self::randomOffsetToTarget>();
}

double CombatTextStack::NowSeconds() {
  return engine::Service<engine::World>().GetTime().realNow;
}

engine::Object* CombatTextStack::ambigiousFont() const {
  if (trueTypeFont) return trueTypeFont.Get();
  return bitmapFont ? bitmapFont.Get() : font.Get();
}

// Sets one kind of font and clears the other, so that two never compete. Null or an object of
// another type changes nothing, so this cannot be used to remove a font.
void CombatTextStack::ambigiousFont(engine::Object* value) {
  const auto is = [&](const engine::Type& type) { return value && value->GetType().Is(type); };
  const bool isDynamic = is(engine::TypeOf<engine::Font>());
  if (!isDynamic && !is(engine::TypeOf<engine::ui::BitmapFont>())) return;
  trueTypeFont = isDynamic ? static_cast<engine::Font*>(value) : nullptr;
  bitmapFont = isDynamic ? nullptr : static_cast<engine::ui::BitmapFont*>(value);
  font = nullptr;
}

void CombatTextStack::OnEnabled() {
  // If both are set, `bitmapFont` wins and the value of `font` is dropped.
  if (font && !bitmapFont) bitmapFont = font;
  font = nullptr;
  // A follower on this object replaces one that was set from outside; without one, the set value
  // stays.
  if (auto* const own = GetComponent<UIFollowTarget>()) followTarget = own;
}

void CombatTextStack::OnDisabled() {
  // Labels can be destroyed from outside, and the loop below uses each one without a check.
  std::erase_if(mList_, [](const Entry& entry) { return !entry.label; });
  // The entries stay in the list. If the stack is enabled again, `Move` switches on the labels
  // whose time is not over.
  for (const Entry& entry : mList_) entry.label->SetEnabled(false);
}

// Destroys the labels, which are siblings of this object, not its children.
void CombatTextStack::OnDestroyed() {
  for (const auto* list : {&mList_, &mUnused_}) {
    for (const Entry& entry : *list)
      if (entry.label) engine::Service<engine::World>().Destroy(entry.label->GetSceneObject());
  }
}

// ---- Labels

void CombatTextStack::InitObjectsPool() {
  if (!IsActiveAndEnabled()) return;
  // `CreateNewEntry` advances `counter_`, which counts all labels ever created, including those
  // from `Take`. If three texts came first, seven more labels are made here.
  for (; counter_ < DEFAULT_POOL_SIZE;) {
    mUnused_.push_back(CreateNewEntry());
    mUnused_.back().label->GetSceneObject().SetActive(false);
  }
}

CombatTextStack::Entry CombatTextStack::CreateNewEntry() {
  engine::SceneObject& object = engine::Service<engine::World>().CreateObject(
      engine::ToText(int64_t{counter_++}), GetTransform().GetParent());
  object.SetLayer(GetSceneObject().GetLayer());
  // Keeps a new label practically invisible until `Move` sets its scale for the first time.
  object.GetTransform().SetLocalScale({0.001f, 0.001f, 0.001f});
  Label& label = object.AddComponent<Label>();
  label.SetDepth(engine::ui::NextDepth(GetSceneObject()));
  label.SetFont(trueTypeFont.Get());
  // A label gets one kind of font: with a true type font the bitmap font is null, otherwise
  // `bitmapFont` comes before `font`.
  label.SetBitmapFont(trueTypeFont ? nullptr : bitmapFont ? bitmapFont.Get() : font.Get());
  label.SetFontSize(fontSize);
  label.SetFontStyle(fontStyle);
  label.SetGradient(applyGradient);
  label.SetGradientTop(gradientTop);
  label.SetGradientBottom(gradienBottom);
  label.SetEffect(effect);
  label.SetEffectColor(effectColor);
  label.SetOverflow(Label::Overflow::ResizeFreely);
  label.SetPivot(pivot);
  label.SetSymbols(Label::Symbols::Colored);
  label.SetAlignment(Label::Alignment::Center);
  Entry entry;
  entry.label = &label;
  return entry;
}

CombatTextStack::Entry CombatTextStack::Take() {
  // Without this, an entry whose label was destroyed could be handed out, and the lines below
  // would use a null label.
  std::erase_if(mUnused_, [](const Entry& entry) { return !entry.label; });
  if (mUnused_.empty()) return CreateNewEntry();
  // The entry still carries the values of its last text. `Show` must overwrite the time, the stay,
  // the number and the jump flag.
  Entry entry = std::move(mUnused_.back());
  mUnused_.pop_back();
  entry.label->SetDepth(engine::ui::NextDepth(GetSceneObject()));
  entry.label->GetSceneObject().SetActive(true);
  entry.offset = 0;
  return entry;
}

// ---- Texts

void CombatTextStack::Add(const std::string& value, std::optional<Color> color, float stayDuration,
                          std::optional<int32_t> size) {
  // The number 0 marks a plain text, so later numbers are never added to it.
  Show(value, 0, color, stayDuration, size);
}

void CombatTextStack::Add(float value, std::optional<Color> color, float stayDuration,
                          std::optional<int32_t> size) {
  // The stack must be checked here too, because adding to an existing entry returns without
  // reaching the check in `Show`.
  if (value == 0 || !IsActiveAndEnabled()) return;
  const double now = NowSeconds();
  for (auto entry = mList_.rbegin(); entry != mList_.rend(); ++entry) {
    // After +5 at 10.0 s, a +3 at 10.8 s turns the text into "+8", while one at 11.5 s gets a text
    // of its own, as does any negative number.
    if (entry->time + 1 < now || entry->val == 0 || (entry->val < 0) != (value < 0)) continue;
    // Sums the exact values and rounds for display only: 1.4 and 1.4 give "+3", not "+2". The
    // entry keeps its time, colour and size, so adding does not prolong it.
    entry->val += value;
    if (entry->label) entry->label->SetText(NumberText(entry->val));
    return;
  }
  Show(NumberText(value), value, color, stayDuration, size);
}

void CombatTextStack::AddLocalized(const std::string& key, std::optional<Color> color, float stayDuration,
                                   std::optional<int32_t> size) {
  Add(engine::ui::Localization::Get(key), color, stayDuration, size);
}

void CombatTextStack::Show(std::string text, float number, std::optional<Color> color, float stayDuration,
                           std::optional<int32_t> size) {
  // Drop the text: a disabled stack neither shows nor removes it.
  if (!IsActiveAndEnabled()) return;
  Entry entry = Take();
  entry.time = NowSeconds();
  entry.stay = stayDuration;
  entry.val = number;
  entry.hasJumped = false;
  Label& label = *entry.label;
  label.SetFontSize(size.value_or(fontSize));
  label.SetColor(color.value_or(Color()));
  // Stays transparent until `Move` sets the opacity, since the text has no place on the screen
  // before `Stack` runs.
  label.SetAlpha(0);
  if (followTarget) {
    entry.spread = ChooseSpread();
    // The place is stored once, so the text does not follow a walking fighter; `FollowJump` may
    // replace it.
    entry.targetPosition = followTarget->CalcTargetPosition() + entry.spread;
  }
  label.SetText(std::move(text));
  // Keeps the list sorted. A text from 10 s that stays 3 s starts to move at 13 s, so one from 11
  // s without a stay goes before it. With equal starts the newer one goes last.
  const auto later = std::ranges::upper_bound(mList_, entry.movementStart(), {}, &Entry::movementStart);
  mList_.insert(later, std::move(entry));
}

Vector3 CombatTextStack::ChooseSpread() const {
  const engine::Vector2 most = randomOffsetToTarget;
  // With practically no spread allowed, no random numbers are drawn.
  if (most.x * most.x + most.y * most.y < 1e-10f) return {};
  auto& random = engine::Service<engine::Random>();
  const float x = random.Between(-most.x, most.x);
  return {x, random.Between(-most.y, most.y), 0};
}

void CombatTextStack::FollowJump(Entry& entry, double now) const {
  if (now - entry.time > kArrival || !followTarget || !followTarget->target) return;
  if (!followTarget->target->GetSceneObject().IsActiveInHierarchy()) return;
  const Vector3 place = followTarget->GetNowTargetPos() + entry.spread;
  // Once a jump is seen, the flag holds: after a move of 5 units, a further step of 0.3 is
  // followed too, until `kArrival` has passed.
  entry.hasJumped = entry.hasJumped || engine::Distance(place, entry.targetPosition) > kJump;
  if (entry.hasJumped) entry.targetPosition = place;
}

// ---- Every frame

void CombatTextStack::OnLateFrame() {
  if (mList_.empty()) return;
  const double now = NowSeconds();
  const float duration = GetDuration();
  // Goes backwards, so that erasing an entry does not shift those still to be visited.
  for (size_t i = mList_.size(); i-- > 0;) {
    if (Move(mList_[i], now, duration)) continue;
    // An entry whose label was destroyed is dropped instead of being kept for reuse.
    if (mList_[i].label) {
      mList_[i].label->GetSceneObject().SetActive(false);
      mUnused_.push_back(std::move(mList_[i]));
    }
    mList_.erase(mList_.begin() + static_cast<std::ptrdiff_t>(i));
  }
  // `Stack` uses every label without a check. This works because `Move` has just returned false
  // for entries without one, which removed them.
  Stack();
}

float CombatTextStack::GetDuration() const {
  // The longest curve decides. With the default curves this is 3 s, so a text with a stay of 0.5 s
  // disappears 3.5 s after it appeared.
  return std::max({offsetCurve.GetEnd(), alphaCurve.GetEnd(), scaleCurve.GetEnd()});
}

bool CombatTextStack::Move(Entry& entry, double now, float duration) const {
  // Negative while the text still stays, so its time cannot be over before it starts to move.
  const auto moving = static_cast<float>(now - entry.movementStart());
  if (!entry.label || moving > duration) return false;
  FollowJump(entry, now);
  entry.offset = offsetCurve.Evaluate(moving);
  entry.label->SetAlpha(alphaCurve.Evaluate(moving));
  // The size runs from the appearance, not from the start of the movement, and never falls to 0.
  const float scale = std::max(scaleCurve.Evaluate(static_cast<float>(now - entry.time)), 0.001f);
  entry.label->GetTransform().SetLocalScale({scale, scale, scale});
  entry.label->SetEnabled(true);
  return true;
}

// Places the latest text at the bottom and moves older ones up.
void CombatTextStack::Stack() {
  float height = 0;
  for (auto entry = mList_.rbegin(); entry != mList_.rend(); ++entry) {
    // A text sits at its own offset or on top of the later ones, whichever is higher. If the last
    // text has risen 5 and is 20 high, the next one with an offset of 10 is placed at 25, but with
    // an offset of 40 at 40.
    height = std::max(height, entry->offset);
    engine::Transform& label = entry->label->GetTransform();
    const auto place = followTarget ? followTarget->PlaceOver(entry->targetPosition) : std::nullopt;
    // Without a place the label stays where it is, yet its line still counts towards the height of
    // older texts.
    if (place) label.SetLocalPosition({place->x, height + place->y, 0});
    // Uses the current scale, so a text that is still growing pushes the older ones up gradually.
    const float line = label.GetLocalScale().y * static_cast<float>(entry->label->GetFontSize());
    height += static_cast<float>(engine::RoundHalfEven(line));
  }
}

}  // namespace interface
