/*
 * Reads JSON and tab-separated files for jobs and ties mistakes to a file and line. EachLine
 * reports an exception from one line and goes on with the next. It lets Unreadable through, which
 * carries a file and line of its own, and that ends the loop.
 */
#include "pack/job.h"

#include "engine/base/text.h"
#include "pack/unreadable.h"

namespace pack {

using namespace engine;

Json ParseFile(Job& job, const std::string& file)
{
    if (!job.Has(file)) throw Unreadable(file, 0, "the file is missing");
    try {
        return ParseJson(job.Read(file));
    } catch (const JsonError& error) {
        throw Unreadable(file, error.Line, error.what());
    }
}

std::string_view Line::Cell(size_t i) const
{
    const std::string_view cell = Trim(OptionalCell(i));
    if (cell.empty()) Fail("{0} is empty", i < Columns.size() ? Columns[i] : Format("column {0}", i));
    return cell;
}

void EachLine(Job& job, const std::string& file, const std::function<void(const Line&)>& each)
{
    const std::string text = job.Has(file) ? job.Read(file) : "";
    Line line{};
    for (std::string_view all : Split(text, '\n')) {
        if (all.ends_with('\r')) all.remove_suffix(1);
        if (++line.Number == 1) line.Columns = Split(all, '\t');
        if (Trim(all).empty() || all.starts_with('#')) continue;
        line.Text = all;
        line.Cells = Split(all, '\t');
        try {
            each(line);
        } catch (const Unreadable&) {
            throw;
        } catch (const std::exception& error) {
            job.Error(file, line.Number, error.what());
        }
    }
}

}
