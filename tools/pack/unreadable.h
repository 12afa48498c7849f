#pragma once
#include "engine/base/json.h"
#include "pack/job.h"

#include <stdexcept>

namespace pack {

// Thrown if a file cannot be read at all. It ends each job that needs the file, so that only this error is reported.
struct Unreadable : std::runtime_error {
    Unreadable(std::string file, int line, const std::string& text)
        : std::runtime_error(text), File(std::move(file)), Line(line)
    {}
    std::string File;
    int Line;
};

engine::Json ParseFile(Job& job, const std::string& file); // throws Unreadable

}
