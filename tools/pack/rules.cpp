#include "pack/job.h"

namespace pack {

const std::vector<Rule> Rules{};

}
