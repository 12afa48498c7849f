#pragma once
#include "engine/base/json.h"
#include "pack/job.h"

#include <stdexcept>

namespace pack {

// Of a file that cannot be read at all, only that is told: whoever needs it has nothing more to say.
struct Unreadable : std::runtime_error {
    Unreadable(std::string file, int line, const std::string& text)
        : std::runtime_error(text), File(std::move(file)), Line(line)
    {}
    std::string File;
    int Line;
};

engine::Json ParseFile(Job& job, const std::string& file); // Unreadable

}
