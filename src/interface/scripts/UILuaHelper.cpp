/*
 * Registers the script functions group by group, each group in its own Describe method, and offers
 * the lock's name as a property without a setter.
 */
#include "interface/scripts/UILuaHelper.h"

namespace interface {

void UILuaHelper::Describe(Builder& type) {
  type.StaticProperty("FunctionLockName", [] { return std::string(FunctionLockName); });
  DescribeAnimations(type);
  DescribeWidgetEvents(type);
  DescribeLayout(type);
  DescribeGrayLooks(type);
  DescribeBadges(type);
  DescribeEffects(type);
  DescribeTransforms(type);
  DescribeCapture(type);
}

}  // namespace interface
