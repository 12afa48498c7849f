#pragma once
#include "engine/base/fields.h"
#include "pack/unreadable.h"

// Records that are written as JSON.
namespace pack {

// Tells all that does not fit; false: something did not.
template <class T>
bool ReadRecord(Job& job, const std::string& file, T& record, engine::Names names = engine::Names::Known)
{
    std::vector<engine::Problem> problems;
    engine::ReadJson(ParseFile(job, file), record, names, &problems);
    for (const engine::Problem& problem : problems) job.Error(file, problem.Line, problem.Text);
    return problems.empty();
}

// One that has a job of its own, which tells its mistakes: as far as it is there and can be read.
template <class T>
T Peek(Job& job, const std::string& file)
{
    T record{};
    std::vector<engine::Problem> ignored;
    if (job.Has(file)) engine::ReadJson(ParseFile(job, file), record, engine::Names::Loose, &ignored);
    return record;
}

}
