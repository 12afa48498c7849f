#pragma once
#include "pack/job.h"

#include <set>

namespace pack {

using TextKeys = std::set<std::string, std::less<>>;
TextKeys ReadTextKeys(Job& job); // the keys of all texts in content/texts/

}
