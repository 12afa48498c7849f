/*
 * Registers the class Tree as a component under the name "Tree".
 */
#include "engine/trees/register.h"

#include "engine/base/registry.h"
#include "engine/trees/tree.h"

namespace engine {

void RegisterTrees(Registry<Component>& components) { components.Add<Tree>("Tree"); }

}
