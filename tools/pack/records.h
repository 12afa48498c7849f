#pragma once
#include "engine/base/fields.h"
#include "pack/unreadable.h"

// Reads records from JSON files.
namespace pack {

// Reads a record and reports all errors. false: there were errors.
template <class T>
bool ReadRecord(Job& job, const std::string& file, T& record, engine::FieldCheck check = engine::FieldCheck::Known)
{
    std::vector<engine::Problem> problems;
    engine::ReadJson(ParseFile(job, file), record, check, &problems);
    for (const engine::Problem& problem : problems) job.Error(file, problem.Line, problem.Text);
    return problems.empty();
}

// Reads a record without reporting errors, because another job packs this file and reports them. Missing fields, or
// all fields of a missing file, keep their default values.
template <class T>
T ReadQuietly(Job& job, const std::string& file)
{
    T record{};
    std::vector<engine::Problem> ignored;
    if (job.Has(file)) engine::ReadJson(ParseFile(job, file), record, engine::FieldCheck::Loose, &ignored);
    return record;
}

}
