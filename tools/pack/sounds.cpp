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
void PackSoundTable(Job& job, const std::string& table, F set)
{
    std::map<int, Row> rows;
    EachLine(job, job.Source(), [&](const Line& line) {
        const auto layers = ReadRecipe(line.Cell(3));
        int place = 0;
        for (const auto [id, isRange] : ReadIds(line.Cell(1))) {
            const std::string name = std::to_string(id), asset = Format("Sounds/{0}/{1}.ogg", table, id);
            Row row;
            row.Id = id, row.AssetName = name;
            set(row, line);
            if (!rows.emplace(id, row).second) Fail("Id: {0} is there already", id);
            const float off = 0.06f * float(place % 2 ? 1 : -1) * float((place + 1) / 2 % 4) / 3;
            ++place;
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
    });
    WriteTable(job, table, rows);
}

}

void PackGameSounds(Job& job)
{
    PackSoundTable<game::DRGameSound>(job, "GameSound", [](auto& row, const Line& line) {
        row.Volume = ToFloat(line.Cell(4)), row.Priority = ToInt(line.Cell(5));
        row.SpatialBlend = ToFloat(line.Cell(6)), row.MaxDistance = ToFloat(line.Cell(7));
        row.Loop = Trim(line.Maybe(8)) == "loop";
    });
}

void PackUISounds(Job& job)
{
    PackSoundTable<game::DRUISound>(job, "UISound", [](auto& row, const Line& line) {
        row.Volume = ToFloat(line.Cell(4));
        row.Loop = Trim(line.Maybe(5)) == "loop";
    });
}

}
