/*
 * Makes the three concrete pickup classes known to the engine's type registry.
 */
#include "battle/pickups/Types.h"

#include "battle/pickups/DropWeapon.h"
#include "battle/pickups/Food.h"

namespace battle {

void RegisterPickupTypes() {
  using engine::Registry;
  engine::AddTypes<Food, DropWeapon, DropWeaponBox>();
}

}  // namespace battle
