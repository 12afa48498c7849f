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

void Replace(std::string& text, std::string_view what, std::string_view with)
{
    for (size_t at = text.find(what); at != text.npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
}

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
    const std::string text = job.Read(List);
    const auto lines = Split(text, '\n');
    for (const std::string_view line : lines) {
        const auto cells = Split(line, '\t');
        if (cells.size() >= 5 && cells[1] == "colour")
            colours.All.emplace(cells[2], std::pair(std::string(cells[3]), std::string(Trim(cells[4]))));
    }
    for (size_t number = 1; number <= lines.size(); ++number) {
        const auto cells = Split(Trim(lines[number - 1]), '\t'); // the first one is empty
        if (cells.size() < 5 || cells[0] != package || !lines[number - 1].starts_with('\t')) continue;
        try {
            const size_t open = cells[1].find('{'), close = cells[1].find('}');
            if (open == cells[1].npos || close == cells[1].npos) Fail("{0}: a {{Table}} was expected", cells[1]);
            const auto source = Split(cells[1].substr(open + 1, close - open - 1), '.');
            const std::string table = Format("tables/{0}.tsv", source[0]), shape = Drawing(job, cells[2]);
            if (!job.Has(table)) Fail("there is no {0}", table);
            for (const TableRow& row : ReadTable(job, table)) {
                const Json values = ParseJson(WriteJson(*row.Row));
                const Json* id = values.Find(source.size() > 1 ? source[1] : "Id");
                if (!id) Fail("there is no column {0}", source.back());
                const std::string name =
                    std::string(cells[1].substr(0, open)) + id->Text + std::string(cells[1].substr(close + 1));
                if (!there.insert(name).second) continue;
                std::string drawing = shape;
                Replace(drawing, "$sign", Inside(Drawing(job, Chosen(cells[4], values))));
                const auto& [light, dark] = colours.Find(Chosen(cells[3], values));
                Replace(drawing, "$light", light);
                Replace(drawing, "$dark", dark);
                Replace(drawing, "$edge", "#141A26");
                pictures.push_back(ReadSheetPicture(name, drawing));
            }
        } catch (const std::exception& error) {
            job.Error(List, int(number), error.what());
        }
    }
}

}
