#include "pack/icons.h"

#include "engine/base/json.h"
#include "engine/base/text.h"
#include "pack/tables.h"

#include <algorithm>
#include <map>
#include <set>

namespace pack {

using namespace engine;

namespace {

const std::string List = "ui/icons.tsv";

// A colour's name may be the beginning of what is asked for: one for all skills of a hero.
struct Colours {
    std::map<std::string, std::pair<std::string, std::string>, std::less<>> All; // light, dark
    const std::pair<std::string, std::string>& Find(std::string_view name) const
    {
        for (std::string_view begin = name; begin.size() > name.find('_') + 1; begin.remove_suffix(1)) {
            const auto found = All.find(begin);
            if (found != All.end()) return found->second;
        }
        Fail("there is no colour {0}", name);
    }
};

std::string Drawing(Job& job, std::string_view name)
{
    const std::string file = Format("ui/signs/{0}.svg", name);
    if (!job.Has(file)) Fail("there is no {0}", file);
    return job.Read(file);
}

std::string Inside(const std::string& drawing) // without its outermost element
{
    const size_t begin = drawing.find('>', drawing.find("<svg")) + 1;
    return drawing.substr(begin, drawing.rfind("</svg>") - begin);
}

// "by ItemType" is ItemType_3 for a row whose ItemType is 3.
std::string Chosen(std::string_view cell, const Json& row)
{
    if (!cell.starts_with("by ")) return std::string(cell);
    const std::string_view column = cell.substr(3);
    const Json* value = row.Find(column);
    if (!value) Fail("there is no column {0}", column);
    return Format("{0}_{1}", column, value->Text);
}

}

void AddIcons(Job& job, const std::string& package, std::vector<SheetPicture>& pictures)
{
    if (!package.starts_with("Icon_") || !job.Has(List)) return;
    std::set<std::string> there;
    for (const SheetPicture& picture : pictures) there.insert(picture.Name);
    Colours colours;
    EachLine(job, List, [&](const Line& line) {
        if (line.Cell(1) == "colour")
            colours.All.emplace(line.Cell(2), std::pair(std::string(line.Cell(3)), std::string(line.Cell(4))));
    });
    EachLine(job, List, [&](const Line& line) {
        if (line.Cell(1) != package) return;
        const std::string_view address = line.Cell(2);
        const size_t open = address.find('{'), close = address.find('}');
        if (open == address.npos || close == address.npos) Fail("{0}: a {Table} was expected", address);
        const auto source = Split(address.substr(open + 1, close - open - 1), '.');
        const std::string table(source[0]), shape = Drawing(job, line.Cell(3));
        if (!job.Has(FileOf(table))) Fail("there is no {0}", FileOf(table));
        for (const TableRow& row : ReadRows(job, table)) {
            const Json values = ParseJson(WriteJson(*row.Row));
            const Json* id = values.Find(source.size() > 1 ? source[1] : "Id");
            if (!id) Fail("there is no column {0}", source.back());
            const std::string name = Replace(std::string(address), address.substr(open, close + 1 - open), id->Text);
            if (!there.insert(name).second) continue;
            const auto& [light, dark] = colours.Find(Chosen(line.Cell(4), values));
            std::string drawing = Replace(shape, "$sign", Inside(Drawing(job, Chosen(line.Cell(5), values))));
            for (const auto& [place, colour] :
                 {std::pair<const char*, std::string_view>{"$light", light}, {"$dark", dark}, {"$edge", "#141A26"}})
                drawing = Replace(drawing, place, colour);
            pictures.push_back(ReadSheetPicture(name, drawing));
        }
    });
}

}
