#pragma once
#include "engine/base/fields.h"
#include "pack/job.h"

#include <memory>
#include <string>
#include <vector>

namespace pack {

// The rows of a table with their lines, for packing and for checks.
struct TableRow {
    int Line;
    std::unique_ptr<engine::DataRow> Row;
    bool IsBroken = false; // only its Id counts
};
std::vector<TableRow> ReadTable(Job& job, const std::string& file); // tells what does not fit
void WriteTable(Job& job, const std::string& table, const std::vector<const engine::DataRow*>& rows);

}
