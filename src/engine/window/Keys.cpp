/*
 * Translates SDL key codes into Key values in two steps. ToKey first searches a table of single
 * keys, then a few rows of consecutive keys, where a key's distance from the start of its row
 * carries over to Key. A code that neither table holds becomes Key::None.
 */
#include "engine/window/Keys.h"

#include <SDL2/SDL_keycode.h>

#include <algorithm>

namespace engine {
namespace {

// Several codes may lead to the same Key, as the left and right Shift do. A code should stand here
// once, as the search stops at the first match.
struct KnownKey {
  int32_t code;
  Key key;
};
constexpr KnownKey kKnownKeys[] = {
    {SDLK_ESCAPE, Key::Escape},
    {SDLK_AC_BACK, Key::Back},
    {SDLK_RETURN, Key::Enter},
    {SDLK_SPACE, Key::Space},
    {SDLK_TAB, Key::Tab},
    {SDLK_BACKSPACE, Key::Backspace},
    {SDLK_DELETE, Key::Delete},
    {SDLK_UP, Key::Up},
    {SDLK_DOWN, Key::Down},
    {SDLK_LEFT, Key::Left},
    {SDLK_RIGHT, Key::Right},
    {SDLK_LSHIFT, Key::Shift},
    {SDLK_RSHIFT, Key::Shift},
    {SDLK_LCTRL, Key::Control},
    {SDLK_RCTRL, Key::Control},
    {SDLK_LALT, Key::Alt},
    {SDLK_RALT, Key::Alt},
    {SDLK_KP_0, Key::Keypad0},
    {SDLK_KP_PLUS, Key::KeypadPlus},
    {SDLK_KP_MINUS, Key::KeypadMinus},
    {SDLK_BACKQUOTE, Key::Backquote},
    {SDLK_KP_ENTER, Key::KeypadEnter},
};

// A range of keys that have consecutive numbers both in SDL and in Key.
struct KeyRow {
  int32_t first;
  int32_t last;
  Key key;
};
// SDL numbers keypad 0 after keypad 9, so it can't be part of the keypad row and stands in
// kKnownKeys.
constexpr KeyRow kKeyRows[] = {{SDLK_a, SDLK_z, Key::A},
                               {SDLK_0, SDLK_9, Key::Digit0},
                               {SDLK_KP_1, SDLK_KP_9, Key::Keypad1},
                               {SDLK_F1, SDLK_F12, Key::F1}};

}  // namespace

Key ToKey(int32_t code) {
  const auto known = std::ranges::find(kKnownKeys, code, &KnownKey::code);
  if (known != std::end(kKnownKeys)) return known->key;
  for (const KeyRow& row : kKeyRows) {
    if (code >= row.first && code <= row.last)
      return static_cast<Key>(static_cast<int32_t>(row.key) + code - row.first);
  }
  return Key::None;
}

}  // namespace engine
