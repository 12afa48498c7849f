#include "engine/base/text.h"
#include "game/data/rows/system.h"
#include "pack/effects.h"
#include "pack/synth.h"
#include "pack/tables.h"

namespace pack {

using namespace engine;

namespace {

// A line of a sound table holds a recipe where the table has the file's name; the ids of a line are made a little
// different from each other, so that a crowd does not groan in chorus.
template <class Row, class F>
void PackSoundTable(Job& job, const char* table, const char* folder, F set)
{
    const std::string& file = job.Source();
    const std::string text = job.Read(file);
    std::map<int, Row> rows;
    int number = 0;
    for (const std::string_view line : Split(text, '\n')) {
        ++number;
        if (Trim(line).empty() || line.starts_with('#')) continue;
        const auto cells = Split(line, '\t');
        if (cells.size() < 4) {
            job.Error(file, number, "ids, a remark and a recipe were expected");
            continue;
        }
        try {
            const auto layers = ReadRecipe(cells[3]);
            int place = 0;
            for (const auto [id, isRange] : ReadIds(job, file, number, cells[1])) {
                const std::string name = std::to_string(id);
                Row row;
                row.Id = id, row.AssetName = name;
                set(row, cells);
                if (!rows.emplace(id, row).second) Fail("Id: {0} is there already", id);
                const float off = 0.06f * float(place % 2 ? 1 : -1) * float((place + 1) / 2 % 4) / 3;
                ++place;
                const std::string asset = Format("Sounds/{0}/{1}.ogg", folder, name);
                if (job.Has("sounds/" + name + ".ogg")) {
                    job.Write(asset, job.Read("sounds/" + name + ".ogg"));
                } else if (job.Has("sounds/" + name + ".wav")) {
                    job.Write(asset, job.Read("sounds/" + name + ".wav"));
                } else {
                    Wave wave = Render(layers, 1 + off, 1 - off, unsigned(id));
                    Level(wave, 0.2f);
                    job.Write(asset, OggBytes(wave));
                }
            }
        } catch (const std::exception& error) {
            job.Error(file, number, error.what());
        }
    }
    std::vector<const DataRow*> all;
    for (const auto& [id, row] : rows) all.push_back(&row);
    WriteTable(job, std::string(table), all);
}

std::string_view Cell(const std::vector<std::string_view>& cells, size_t i)
{
    if (i >= cells.size() || Trim(cells[i]).empty()) Fail("column {0} is empty", int(i));
    return Trim(cells[i]);
}

}

void PackGameSounds(Job& job)
{
    PackSoundTable<game::DRGameSound>(job, "GameSound", "GameSound", [](auto& row, const auto& cells) {
        row.Volume = ToFloat(Cell(cells, 4)), row.Priority = ToInt(Cell(cells, 5));
        row.SpatialBlend = ToFloat(Cell(cells, 6)), row.MaxDistance = ToFloat(Cell(cells, 7));
        row.Loop = cells.size() > 8 && Trim(cells[8]) == "loop";
    });
}

void PackUISounds(Job& job)
{
    PackSoundTable<game::DRUISound>(job, "UISound", "UISound", [](auto& row, const auto& cells) {
        row.Volume = ToFloat(Cell(cells, 4));
        row.Loop = cells.size() > 5 && Trim(cells[5]) == "loop";
    });
}

}
