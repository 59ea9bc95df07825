#include "VTPackSystem/ResourceType.h"

namespace VTPackSystem {}  // namespace VTPackSystem
