// Registers the types of this layer, for content and for scripts.
#pragma once

namespace net {

void RegisterTypes();

}  // namespace net
