#include "battle/pickups/Types.h"

#include "battle/pickups/DropWeapon.h"
#include "battle/pickups/Food.h"

namespace battle {

void RegisterPickupTypes() {
  using engine::Registry;
  Registry::Add<Food>();
  Registry::Add<DropWeapon>();
  Registry::Add<DropWeaponBox>();
}

}  // namespace battle
