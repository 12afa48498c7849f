#include "engine/base/fields.h"
#include "engine/base/json.h"
#include "game/core/time_stamp.h"
#include "game/data/config/game_config.h"
#include "game/data/sceneconfig/scene_config.h"
#include "game/sdk/desktop_channel.h"
#include "game/sdk/sdk_component.h"
#include "pack/objects.h"

#include <functional>

namespace pack {

using namespace engine;

namespace {

template <class Record>
bool ReadRecord(Job& job, Record& record, Names names)
{
    std::vector<Problem> problems;
    ReadJson(job.Read(job.Source()), record, names, &problems);
    for (const Problem& problem : problems) job.Error(job.Source(), problem.Line, problem.Text);
    return problems.empty();
}

const Node* FindBelow(const Node& node, const std::string& name)
{
    if (node.Name == name) return &node;
    for (const Node& child : node.In) {
        if (const Node* found = FindBelow(child, name)) return found;
    }
    return nullptr;
}

// All names of a scene configuration stand in its scene.
class SceneNames {
public:
    SceneNames(Job& job, const std::string& scene) : m_Job(job), m_Name(scene)
    {
        if (!job.Has("scenes/" + scene + ".json"))
            Error("sceneName", "there is no scene " + scene);
        else
            m_Scene = ReadScene(job, scene), m_HasScene = true;
    }

    void Object(const char* field, const std::string& name, const char* below = nullptr)
    {
        if (!m_HasScene || name.empty()) return;
        const Node* top = below ? m_Scene.Child(below) : &m_Scene;
        if (!top || !FindBelow(*top, name))
            Error(field, Format("{0} has no {1}{2}{3}", m_Name, name, below ? " below " : "", below ? below : ""));
    }
    void Objects(const char* field, const game::Texts& names, const char* below = nullptr)
    {
        for (const std::string& name : names) Object(field, name, below);
    }
    void Group(const char* field, const std::string& name) // whose children are points
    {
        if (!m_HasScene) return;
        const Node* groups = m_Scene.Child("BornPosRoot");
        const Node* group = groups ? groups->Child(name) : nullptr;
        if (!group)
            Error(field, Format("{0} has no born group {1}", m_Name, name));
        else if (group->In.empty())
            Error(field, Format("the born group {0} of {1} has no points", name, m_Name));
    }
    void Error(const char* field, const std::string& text)
    {
        m_Job.Error(m_Job.Source(), 0, Format("{0}: {1}", field, text));
    }

private:
    Job& m_Job;
    std::string m_Name;
    Node m_Scene;
    bool m_HasScene = false;
};

SceneNames CheckCommon(Job& job, const game::SaveBaseConfigInfo& info)
{
    SceneNames names(job, info.sceneName);
    names.Object("guidPointName", info.guidPointName);
    names.Objects("playerBornPosNameList", info.playerBornPosNameList);
    if (info.playerBornPosNameList.empty()) names.Error("playerBornPosNameList", "the heroes start nowhere");
    names.Objects("triggerNameList", info.triggerNameList, "触发器");
    names.Objects("modeNameList", info.modeNameList);
    names.Objects("airDropPointNameList", info.airDropPointNameList, "BornPosRoot");
    for (const auto& group : info.bornInfoList) {
        names.Group("bornInfoList", group.bornGroupName);
        names.Object("rallyPointName", group.rallyPointName);
        if (int(group.bornType) == 0) names.Error("bornType", Format("{0} has none", group.bornGroupName));
    }
    const auto& war = info.bossWarInfo;
    for (const std::string& group : war.bossBornPosNameList) names.Group("bossBornPosNameList", group);
    if (info.isBossWar && war.bossBornPosNameList.empty())
        names.Error("bossBornPosNameList", "a boss needs a born group");
    names.Objects("transferPosNameList", war.transferPosNameList);
    names.Objects("closeIntersectionNameList", war.closeIntersectionNameList);
    names.Objects("bossSecondPosNameList", war.bossChangeStateInfo.bossSecondPosNameList);
    names.Objects("playerSecondPosNameList", war.bossChangeStateInfo.playerSecondPosNameList);
    names.Objects("effectObjNameList", war.bossChangeStateInfo.effectObjNameList);
    return names;
}

template <class Record>
std::string Packed(Job& job)
{
    Record record;
    if (ReadRecord(job, record, Names::Known)) CheckCommon(job, record.commonInfo);
    return WriteJson(record);
}

}

void PackGameConfig(Job& job)
{
    game::GameConfigInfo config;
    ReadRecord(job, config, Names::All);
    job.Write("Configs/game.txt", WriteJson(config));
}

void PackWebConfig(Job& job)
{
    game::TimeSourceInfo sources;
    ReadRecord(job, sources, Names::All);
    job.Write("Configs/web.txt", WriteJson(sources));
}

void PackPlatformConfig(Job& job)
{
    game::PlatformInfo platform;
    ReadRecord(job, platform, Names::Known);
    job.Write("Configs/platform.txt", WriteJson(platform));
}

void PackBuildConfig(Job& job)
{
    game::BuildSettings settings;
    ReadRecord(job, settings, Names::All);
    job.Write("Configs/build.txt", WriteJson(settings));
}

void PackSceneConfig(Job& job)
{
    const auto parts = Split(job.Source(), '/');
    if (parts.size() != 3) return; // the others have their own rules
    const std::string mode(parts[1]), id(parts[2].substr(0, parts[2].size() - 5));
    const std::map<std::string, std::string (*)(Job&)> modes{
        {"ChapterMode", Packed<game::SaveChapterModeBaseConfigInfo>},
        {"SpiderMode", Packed<game::SaveSpiderModeBaseConfigInfo>},
        {"MiniGunMode", Packed<game::SaveMiniGunModeBaseConfigInfo>},
        {"RunawayMode", Packed<game::SaveRunawayModeBaseConfigInfo>},
        {"RoadOfTrialMode", Packed<game::SaveRoadOfTrialModeBaseConfigInfo>},
    };
    const auto found = modes.find(mode);
    if (found == modes.end()) return job.Error(job.Source(), 0, Format("there is no battle mode {0}", mode));
    job.Write(Format("Configs/SceneConfig/{0}/SceneConfig_{1}.asset", mode, id), found->second(job));
}

}
