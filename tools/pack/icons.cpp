/*
 * Draws icons for table rows by putting a sign and three colours into a shape drawing, as the
 * lines of ui/icons.tsv ask. AddIcons goes through that list twice: the first pass collects the
 * colours and the signs to leave out, the second turns each line of the package into icons, one
 * per table row, and appends them to the caller's pictures. So a colour may stand below the icons
 * that use it. A failed check throws, and EachLine reports it at its line; the remaining rows of
 * that line are then skipped.
 */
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

struct Color {
    std::string Light, Dark, Edge;
};

struct Colors {
    std::map<std::string, Color, std::less<>> All;
    const Color& Find(std::string_view name) const
    {
        const auto found = All.find(name);
        if (found == All.end()) Fail("there is no colour {0}", name);
        return found->second;
    }
    void Add(const Line& line)
    {
        // Without a dark shade, cell 3 names another colour to copy, which must stand higher up in
        // the list. emplace keeps the first colour of a name, so a later line with the same name
        // changes nothing.
        const std::string_view light = line.Cell(3), dark = line.OptionalCell(4), edge = line.OptionalCell(5);
        All.emplace(line.Cell(2), dark.empty() ? Find(light)
                                               : Color{std::string(light), std::string(dark),
                                                       std::string(edge.empty() ? "#141A26" : edge)});
    }
};

std::string ReadSign(Job& job, std::string_view name)
{
    const std::string file = Format("ui/signs/{0}.svg", name);
    // Read would report the missing file and return an empty drawing; failing here stops the line
    // instead.
    if (!job.Has(file)) Fail("there is no {0}", file);
    return job.Read(file);
}

std::string InnerSvg(const std::string& drawing) // returns a drawing without its <svg> element
{
    // The search starts at "<svg", so a '>' in an XML declaration before it does not count.
    // Without either tag the whole text is returned, because npos + 1 is 0.
    const size_t begin = drawing.find('>', drawing.find("<svg")) + 1;
    return drawing.substr(begin, drawing.rfind("</svg>") - begin);
}

// Returns the background colour that a sign itself names: "teal" for <svg class="teal">.
std::string_view OwnColor(std::string_view sign, std::string_view drawing)
{
    constexpr std::string_view asks = "class=\"";
    const std::string_view head = drawing.substr(0, drawing.find('>'));
    const size_t begin = head.find(asks);
    if (begin == head.npos) Fail("ui/signs/{0}.svg names no colour: <svg class=\"teal\" ...", sign);
    const std::string_view rest = head.substr(begin + asks.size());
    return rest.substr(0, rest.find('"'));
}

// Returns the name in a cell. "by ItemType" depends on the row: it means ItemType_3 if ItemType is 3.
std::string NameFor(std::string_view cell, const Json& row)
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
    if (!job.Has(List)) return;
    const std::string items = job.Read("ui/" + package + ".xml"); // icons that this file defines are not made again
    std::set<std::string> madeNames;
    for (const SheetPicture& picture : pictures) madeNames.insert(picture.Name);
    Colors colors;
    std::set<std::string, std::less<>> madeElsewhere; // symbols whose icons other functions make
    EachLine(job, List, [&](const Line& line) {
        if (line.Cell(1) == "colour") colors.Add(line);
        if (line.Cell(1) == "none") madeElsewhere.emplace(line.Cell(2));
    });
    EachLine(job, List, [&](const Line& line) {
        if (line.Cell(1) != package) return;
        const std::string_view address = line.Cell(2);
        const size_t open = address.find('{'), close = address.find('}');
        if (open == address.npos || close == address.npos)
            Fail("{0}: expected a table in braces, such as {Item}", address);
        // "item{Item.Icon}" is split into the table Item and the column Icon, which fills the
        // braces. "item{Item}" takes the column Id, so the row with Id 7 gets the icon "item7".
        const auto source = Split(address.substr(open + 1, close - open - 1), '.');
        const std::string table(source[0]), shape = ReadSign(job, line.Cell(3));
        if (!job.Has(FileOf(table))) Fail("there is no {0}", FileOf(table));
        for (const TableRow& row : ReadRows(job, table)) {
            if (row.IsBroken) continue; // ReadRows has reported the error
            const Json values = ParseJson(WriteJson(*row.Row));
            const Json* id = values.Find(source.size() > 1 ? source[1] : "Id");
            if (!id) Fail("there is no column {0}", source.back());
            const std::string name = Replace(std::string(address), address.substr(open, close + 1 - open), id->Text);
            // The closing quote keeps item1 from matching item10. This check comes before the sign
            // is read, so a row that already has an icon needs no sign.
            if (!madeNames.insert(name).second || items.find("<item name=\"" + name + '"') != items.npos) continue;
            const std::string sign = NameFor(line.Cell(5), values);
            if (madeElsewhere.contains(sign)) continue;
            const std::string own = ReadSign(job, sign);
            // NameFor returns a temporary string, but the three references point into `colors` and
            // stay valid.
            const auto& [light, dark, edge] =
                colors.Find(line.Cell(4) == "its own" ? OwnColor(sign, own) : NameFor(line.Cell(4), values));
            // The sign goes in before the colours, so placeholders inside the sign are filled too.
            std::string drawing = Replace(shape, "$sign", InnerSvg(own));
            for (const auto& [placeholder, color] :
                 {std::pair<const char*, std::string_view>{"$light", light}, {"$dark", dark}, {"$edge", edge}})
                drawing = Replace(drawing, placeholder, color);
            pictures.push_back(ReadSheetPicture(name, drawing));
        }
    });
}

}
