#include "net/Types.h"

#include "net/PomeloClientManager.h"

namespace net {

void RegisterTypes() {
  using engine::Registry;
  Registry::Add<PomeloClientManager>();
}

}  // namespace net
