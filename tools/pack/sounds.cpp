/*
 * Turns the lines of a sound table into sound assets and the packed table. A line holds ids, a
 * recipe and settings; each id gets its own row and asset. A sound file named after the id takes
 * priority over the recipe, which is otherwise rendered, looped if needed, set to a common
 * loudness and encoded. The two public functions supply the row type and the cells to read.
 */
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/data/rows/system.h"
#include "pack/effects.h"
#include "pack/synth.h"
#include "pack/tables.h"

namespace pack {

using namespace engine;

namespace {

// Makes the sounds in a table from the recipes in its lines, and writes the table. `isCrowd`: sounds from the same
// line differ a little, so that many enemies do not sound the same at once.
template <class Row, class F>
void PackSoundTable(Job& job, const std::string& table, bool isCrowd, F set)
{
    std::map<int, Row> rows;
    EachLine(job, job.Source(), [&](const Line& line) {
        // Read before the ids, so a wrong recipe stops the line even if all its ids have sound
        // files.
        const auto layers = ReadRecipe(line.Cell(3));
        size_t index = 0;
        for (const auto [id, isRange] : ReadIds(line.Cell(1))) {
            const std::string name = std::to_string(id), asset = Format("Sounds/{0}/{1}.ogg", table, id);
            Row row;
            row.Id = id;
            row.AssetName = name;
            set(row, line);
            // Checked before the asset is written, so a repeated id cannot replace the sound of
            // the first one.
            if (!rows.emplace(id, row).second) Fail("Id: {0} is already used", id);
            if (job.Has("sounds/" + name + ".ogg")) {
                job.Write(asset, job.Read("sounds/" + name + ".ogg"));
            } else if (job.Has("sounds/" + name + ".wav")) {
                job.Write(asset, job.Read("sounds/" + name + ".wav"));
            } else {
                constexpr float steps[] = {0, 0.05f, -0.05f, 0.09f, -0.09f};
                // The second rendered id of a crowd line gets 0.05: pitch 1.05 and length 0.95.
                // The sixth starts again at 0.
                const float variation = isCrowd ? steps[index++ % std::size(steps)] : 0;
                engine::Random dice;
                dice.Seed(uint64_t(id));
                auto variedLayers = layers;
                for (Layer& layer : variedLayers) {
                    if (variation != 0) layer.Volume *= dice.Float(0.8f, 1.25f);
                    // Needs `set` to have filled row.Loop. A faded end would leave a gap in the
                    // loop.
                    layer.IsEndless = row.Loop;
                }
                Waveform wave = Render(variedLayers, 1 + variation, 1 - variation, isCrowd ? unsigned(id) : 1);
                // Before SetLoudness, because mixing the ends changes the peaks.
                if (row.Loop) MakeLoop(wave);
                SetLoudness(wave, 0.2f);
                job.Write(asset, OggBytes(wave));
            }
        }
    });
    WriteTable(job, table, rows);
}

}

void PackGameSounds(Job& job)
{
    PackSoundTable<game::DRGameSound>(job, "GameSound", true, [](auto& row, const Line& line) {
        row.Volume = ToFloat(line.Cell(4));
        row.Priority = ToInt(line.Cell(5));
        row.SpatialBlend = ToFloat(line.Cell(6));
        row.MaxDistance = ToFloat(line.Cell(7));
        row.Loop = Trim(line.OptionalCell(8)) == "loop";
    });
}

void PackUISounds(Job& job)
{
    PackSoundTable<game::DRUISound>(job, "UISound", false, [](auto& row, const Line& line) {
        row.Volume = ToFloat(line.Cell(4));
        row.Loop = Trim(line.OptionalCell(5)) == "loop";
    });
}

}
