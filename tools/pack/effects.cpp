#include "pack/effects.h"

#include "engine/base/json.h"
#include "pack/components.h"
#include "pack/objects.h"
#include "pack/tables.h"

#include <set>

namespace pack {

using namespace engine;

std::vector<ListedId> ReadIds(Job& job, const std::string& file, int line, std::string_view cell)
{
    std::vector<ListedId> ids;
    try {
        for (const std::string_view piece : Split(cell, ',')) {
            const auto ends = Split(piece, '-');
            const int first = ToInt(ends.front()), last = ToInt(ends.back());
            if (ends.size() > 2 || last < first || last - first > 999) Fail("{0} is no range", piece);
            for (int id = first; id <= last; ++id) ids.push_back({id, last > first});
        }
    } catch (const std::exception& error) {
        job.Error(file, line, Format("Id: {0}", error.what()));
    }
    return ids;
}

std::set<int> ReadAllIds(Job& job, const std::string& file)
{
    std::set<int> ids;
    const std::string text = job.Has(file) ? job.Read(file) : "";
    int number = 0;
    for (const std::string_view line : Split(text, '\n')) {
        ++number;
        const auto cells = Split(line, '\t');
        if (cells.size() < 2 || line.starts_with('#')) continue;
        for (const ListedId& listed : ReadIds(job, file, number, cells[1])) ids.insert(listed.Id);
    }
    return ids;
}

std::map<int, EffectLine> ReadEffects(Job& job, const std::string& file)
{
    std::map<int, EffectLine> effects;
    std::set<int> named;
    const std::string text = job.Has(file) ? job.Read(file) : "";
    const bool isUi = file.ends_with("ui.tsv");
    int number = 0;
    for (const std::string_view line : Split(text, '\n')) {
        ++number;
        if (Trim(line).empty() || line.starts_with('#')) continue;
        const auto cells = Split(line, '\t');
        if (cells.size() < 7) {
            job.Error(file, number, "ids, remark, family, colour, size and seconds were expected");
            continue;
        }
        try {
            const auto sizes = Split(cells[5], ',');
            const std::string_view flags = cells.size() > 7 ? cells[7] : "";
            int place = 0, lastSize = -1;
            std::string asset;
            for (const auto [id, isRange] : ReadIds(job, file, number, cells[1])) {
                const int size = std::min(place++, int(sizes.size()) - 1);
                if (size != lastSize) {
                    asset = Format("{0}{1}_{2}{3}", isUi ? "UI/" : "", cells[3], id,
                                   flags.find("blood") != std::string_view::npos ? "_blood" : "");
                    lastSize = size;
                }
                if (!isRange && !named.insert(id).second)
                    job.Error(file, number, Format("Id: {0} is there already", id));
                if (isRange && effects.contains(id)) continue; // a line of its own wins over a range
                effects[id] = {file,
                               number,
                               std::string(cells[3]),
                               std::string(cells[4]),
                               ToFloat(sizes[size_t(size)]),
                               ToFloat(cells[6]),
                               flags.find("ring") != std::string_view::npos,
                               asset};
            }
        } catch (const std::exception& error) {
            job.Error(file, number, error.what());
        }
    }
    return effects;
}

namespace {

class Looks {
public:
    explicit Looks(Job& job) : m_Job(job)
    {
        try {
            m_Families = ParseJson(job.Read(File));
        } catch (const JsonError& error) {
            job.Error(File, error.Line, error.what());
        }
    }

    void Write(const EffectLine& effect)
    {
        if (!m_Written.insert(effect.Asset).second) return;
        const std::string own = "Effects/" + effect.Asset;
        if (m_Job.Has("objects/" + own + ".json")) return; // made by hand
        const Json* family = m_Families.Find(effect.Family);
        if (!family) return m_Job.Error(effect.File, effect.Line, Format("there is no family {0}", effect.Family));
        Node root;
        root.Name = effect.Asset.substr(effect.Asset.rfind('/') + 1);
        const Json* systems = family->Find("systems");
        for (const auto& [none, system] : systems ? systems->Members : Json().Members) {
            Json fields = system;
            Fill(fields, effect);
            if (effect.Seconds > 0 && !fields.Find("duration"))
                fields.Members.emplace_back("duration", NumberJson(effect.Seconds));
            if (HasComponent("ParticleSystem")) CheckComponent(m_Job, File, "ParticleSystem", fields);
            Node part;
            part.Name = "Part" + std::to_string(root.In.size() + 1);
            part.Has.push_back({"ParticleSystem", fields});
            root.In.push_back(std::move(part));
        }
        if (!root.In.empty()) AddLightAndShake(root.In.front(), *family, effect);
        m_Job.Write(own + ".object", NodeText(root));
    }

private:
    static constexpr const char* File = "effects/families.json";

    // While its first particles are seen it lights the street ("light": metres) and shakes the camera ("shake").
    void AddLightAndShake(Node& part, const Json& family, const EffectLine& effect)
    {
        if (const Json* light = family.Find("light")) {
            Json fields{.Is = Json::Kind::Object};
            fields.Members.emplace_back("shotCol", TextJson(Colour(effect.Colour)));
            fields.Members.emplace_back("litRange", NumberJson(ToFloat(light->Text) * effect.Size));
            part.Has.push_back({"EffectLight", fields});
        }
        if (const Json* shake = family.Find("shake")) {
            Json fields{.Is = Json::Kind::Object};
            fields.Members.emplace_back("strength", *shake);
            part.Has.push_back({"ImpulseSource", fields});
            part.Has.push_back({"EffectImpulseControl", Json{.Is = Json::Kind::Object}});
        }
    }

    std::string Colour(const std::string& name) const // "gold" stands among the colours, "#FFC83A" for itself
    {
        const Json* colours = m_Families.Find("colours");
        const Json* named = colours ? colours->Find(name) : nullptr;
        return named ? named->Text : name;
    }

    // "$c" becomes the colour ("$c80" with that opacity), lengths grow with the size.
    void Fill(Json& json, const EffectLine& effect, std::string_view field = "") const
    {
        if (json.Is == Json::Kind::Text && field == "colour")
            json.Text = json.Text.starts_with("$c") ? Colour(effect.Colour) + json.Text.substr(2) : Colour(json.Text);
        else if (json.Is == Json::Kind::Number && (field == "size" || field == "speed" || field == "radius"))
            json = NumberJson(ToFloat(json.Text) * effect.Size);
        for (auto& [name, member] : json.Members) Fill(member, effect, name.empty() ? field : name);
    }

    Job& m_Job;
    Json m_Families;
    std::set<std::string> m_Written;
};

template <class Row>
void WriteTable(Job& job, const char* table, const std::vector<Row>& rows)
{
    std::vector<const DataRow*> all;
    for (const Row& row : rows) all.push_back(&row);
    WriteTable(job, std::string(table), all);
}

}

void PackEffects(Job& job)
{
    Looks looks(job);
    std::vector<game::DRGameEffect> game;
    for (const auto& [id, effect] : ReadEffects(job, "effects/game.tsv")) {
        looks.Write(effect);
        auto& row = game.emplace_back();
        row.Id = id, row.AssetName = effect.Asset, row.IsRingBuff = effect.IsRing;
    }
    WriteTable(job, "GameEffect", game);
    std::vector<game::DRUIEffect> ui;
    for (const auto& [id, effect] : ReadEffects(job, "effects/ui.tsv")) {
        looks.Write(effect);
        auto& row = ui.emplace_back();
        row.Id = id, row.AssetName = effect.Asset;
    }
    WriteTable(job, "UIEffect", ui);
}

}
