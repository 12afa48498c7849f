/*
 * Builds the effect objects and the two effect tables of the game from short lines of text.
 * ReadEffects turns each line of a .tsv file into effects by id; PackEffects passes them to an
 * EffectWriter and adds one table row per id. The writer looks up the family in
 * effects/families.json, copies its particle systems, and fills in the colour, size and duration
 * of the line. Several ids can share one asset, so there can be more rows than objects.
 */
#include "pack/effects.h"

#include "engine/base/json.h"
#include "pack/components.h"
#include "pack/objects.h"
#include "pack/tables.h"
#include "pack/unreadable.h"

#include <set>

namespace pack {

using namespace engine;

std::vector<ListedId> ReadIds(std::string_view cell)
{
    std::vector<ListedId> ids;
    for (const std::string_view piece : Split(cell, ',')) {
        // A single id has no dash, so front and back are the same piece and first equals last.
        // "20101,20105-20108" gives 20101 with IsRange false, then 20105 to 20108 with IsRange
        // true.
        const auto ends = Split(piece, '-');
        const int first = ToInt(ends.front()), last = ToInt(ends.back());
        // Rejects more than one dash, reversed ends and ranges that are too long. A difference of
        // 999 is still allowed, since both ends count: 1-1000 has 1000 ids.
        if (ends.size() > 2 || last < first || last - first > 999)
            Fail("Id: {0} is not a range like 5-8, of at most 1000 ids", piece);
        for (int id = first; id <= last; ++id) ids.push_back({id, last > first});
    }
    return ids;
}

std::map<int, EffectLine> ReadEffects(Job& job, const std::string& file)
{
    std::map<int, EffectLine> effects;
    // Holds the ids listed on their own, over all lines of the file. Ids from ranges are left out,
    // because it is no mistake to list one of them again.
    std::set<int> named;
    const std::string folder = file == "effects/ui.tsv" ? "UI/" : "";
    EachLine(job, file, [&](const Line& line) {
        const std::string family(line.Cell(3));
        const auto sizes = Split(line.Cell(5), ',');
        // The flag may stand anywhere in the optional cell, so one cell can hold several flags.
        const auto has = [flags = line.OptionalCell(7)](std::string_view flag) {
            return flags.find(flag) != flags.npos;
        };
        EffectLine effect{file, line.Number,           family,      std::string(line.Cell(4)),
                          1,    ToFloat(line.Cell(6)), has("ring"), ""};
        size_t index = 0;
        // An asset is named after the id that brought in its size. Ids 101,102,103 of family
        // "fire" with sizes 1,1.5 give fire_101 in size 1 and fire_102 in size 1.5; 103 has no
        // size of its own and shares fire_102.
        for (const auto [id, isRange] : ReadIds(line.Cell(1))) {
            if (index < sizes.size()) { // if the line has fewer sizes than ids, the remaining ids use its last size
                effect.Size = ToFloat(sizes[index++]);
                effect.Asset = Format("{0}{1}_{2}{3}", folder, family, id, has("blood") ? "_blood" : "");
            }
            if (!isRange && !named.insert(id).second)
                job.Error(file, line.Number, Format("Id: {0} is already used", id));
            // An id listed on its own replaces the same id in a range.
            if (!isRange || !effects.contains(id)) effects[id] = effect;
        }
    });
    return effects;
}

namespace {

// Writes the object of an effect. One instance must serve both tables, because it remembers which
// assets are done and keeps the parsed families.
class EffectWriter {
public:
    explicit EffectWriter(Job& job) : m_Job(job), m_Families(ParseFile(job, File)) {}

    void Write(const EffectLine& effect)
    {
        // Ids that share an asset arrive here one after another; only the first writes it. The
        // name is noted before the checks below, so a missing family is reported once per asset.
        if (!m_Written.insert(effect.Asset).second) return;
        const std::string own = "Effects/" + effect.Asset;
        if (m_Job.Has("objects/" + own + ".json")) return; // this effect's object was made by hand
        const Json* family = m_Families.Find(effect.Family);
        if (!family)
            return m_Job.Error(effect.File, effect.Line,
                               Format("there is no family {0} in {1}", effect.Family, File));
        Node root;
        // Removes the folder: "UI/fire_101" becomes "fire_101". Without a slash, rfind gives npos,
        // adding 1 gives 0, and the whole name stays.
        root.Name = effect.Asset.substr(effect.Asset.rfind('/') + 1);
        for (const Json& system : Systems(*family)) {
            if (effect.IsRing && system.Find("loop"))
                m_Job.Error(effect.File, effect.Line,
                            "ring: effects that all users share never end, so they must not loop");
            // Works on a copy, since other effects use the same family with other colours and
            // sizes. Fill must come before CheckComponent, which would otherwise see placeholders
            // such as "$c".
            Json fields = system;
            Fill(fields, effect);
            // A duration in the family wins over the one of the line; 0 seconds in the line adds
            // none.
            if (effect.Seconds > 0 && !fields.Find("duration"))
                fields.Members.emplace_back("duration", NumberJson(effect.Seconds));
            CheckComponent(m_Job, File, "ParticleSystem", fields);
            Node part;
            // Counts from 1, because the part is not yet among the children. AddFireRoad refers to
            // the parts by these names.
            part.Name = "Part" + std::to_string(root.Children.size() + 1);
            part.Components.push_back({"ParticleSystem", fields});
            root.Children.push_back(std::move(part));
        }
        // Needs all parts to be in place, since it searches them.
        AddFireRoad(root);
        if (!root.Children.empty()) AddLightAndShake(root.Children.front(), *family, effect);
        if (const Json* trace = family->Find("trace")) // width in metres of the trace that a fast shot leaves
            root.Components.push_back(
                {"ShotTrace", FieldsJson({{"colour", TextJson(Color(effect.Color))},
                                          {"width", NumberJson(ToFloat(trace->Text) * effect.Size)}})});
        m_Job.Write(own + ".object", NodeText(root));
    }

private:
    static constexpr const char* File = "effects/families.json";

    std::vector<Json> Systems(const Json& family) const // includes the systems of the family that "with" names
    {
        const Json *own = family.Find("systems"), *with = family.Find("with");
        const Json* other = with ? m_Families.Find(with->Text) : nullptr;
        if (with && !other) Fail("{0}: there is no family {1}", File, with->Text);
        // The systems of the other family come first, and it may name a further family in turn.
        // Its first system thus becomes Part1, which gets the light and the shake.
        std::vector<Json> all = other ? Systems(*other) : std::vector<Json>{};
        // A family may have no systems of its own and consist only of what "with" adds.
        for (const auto& [none, system] : own ? own->Members : Json().Members) all.push_back(system);
        return all;
    }

    // Adds a component that, when the effect ends, removes the particles that stay on the ground (those with
    // "ringBuffer").
    static void AddFireRoad(Node& root)
    {
        Json stays;
        stays.Kind = engine::JsonKind::List;
        for (const Node& part : root.Children) {
            // Relies on Write putting the ParticleSystem first among the components of each part.
            const Json* ring = part.Components[0].Fields.Find("ringBuffer");
            if (ring && ring->Kind == engine::JsonKind::True)
                stays.Members.emplace_back("", TextJson("/" + part.Name));
        }
        if (!stays.Members.empty())
            root.Components.push_back({"EffectFireRoad", FieldsJson({{"ringBuffPs", stays}})});
    }

    // Adds a light ("light": range in metres) and a camera shake ("shake") to the first particle system.
    void AddLightAndShake(Node& part, const Json& family, const EffectLine& effect)
    {
        // The range grows with the effect: a light of 4 metres at size 1.5 reaches 6 metres. The
        // strength of the shake below is taken as it is.
        if (const Json* light = family.Find("light"))
            part.Components.push_back(
                {"EffectLight", FieldsJson({{"shotCol", TextJson(Color(effect.Color))},
                                            {"litRange", NumberJson(ToFloat(light->Text) * effect.Size)}})});
        if (const Json* shake = family.Find("shake")) {
            part.Components.push_back({"ImpulseSource", FieldsJson({{"strength", *shake}})});
            part.Components.push_back({"EffectImpulseControl", FieldsJson({})});
        }
    }

    std::string Color(const std::string& name) const // returns "#FFC83A" for "gold"; returns other texts unchanged
    {
        // The colour names stand in the same file as the families. Without an entry, the text
        // itself is used, so a line may give a colour like "#FFC83A" directly.
        const Json* colors = m_Families.Find("colours");
        const Json* named = colors ? colors->Find(name) : nullptr;
        return named ? named->Text : name;
    }

    // Replaces "$c" by the effect's colour ("$c80": with opacity 0x80) and multiplies lengths by the effect's size.
    void Fill(Json& json, const EffectLine& effect, std::string_view field = "") const
    {
        // With the colour gold, "$c" becomes "#FFC83A" and "$c80" becomes "#FFC83A80", because the
        // text after "$c" is appended. Other texts may be colour names too.
        if (json.Kind == engine::JsonKind::Text && field == "colour")
            json.Text = json.Text.starts_with("$c") ? Color(effect.Color) + json.Text.substr(2) : Color(json.Text);
        else if (json.Kind == engine::JsonKind::Number && (field == "size" || field == "speed" || field == "radius"))
            json = NumberJson(ToFloat(json.Text) * effect.Size);
        // Entries of a list have no name and keep the field of the list, so "size": [0.2, 0.4] at
        // size 1.5 becomes 0.3 and 0.6. Members of an object are judged by their own names.
        for (auto& [name, member] : json.Members) Fill(member, effect, name.empty() ? field : name);
    }

    Job& m_Job;
    Json m_Families;
    // Assets already handled. Those of the user interface start with "UI/", so they do not clash
    // with the others.
    std::set<std::string> m_Written;
};

}

void PackEffects(Job& job)
{
    EffectWriter writer(job);
    std::vector<game::DRGameEffect> game;
    // The map is sorted by id, so the rows are too. A row is added for each id, even if Write had
    // nothing left to do for its asset.
    for (const auto& [id, effect] : ReadEffects(job, "effects/game.tsv")) {
        writer.Write(effect);
        auto& row = game.emplace_back();
        row.Id = id;
        row.AssetName = effect.Asset;
        row.IsRingBuff = effect.IsRing;
    }
    WriteTable(job, "GameEffect", game);
    std::vector<game::DRUIEffect> ui;
    for (const auto& [id, effect] : ReadEffects(job, "effects/ui.tsv")) {
        writer.Write(effect);
        auto& row = ui.emplace_back();
        row.Id = id;
        row.AssetName = effect.Asset;
    }
    WriteTable(job, "UIEffect", ui);
}

}
