/*
 * Compares what an enemy's model contains with what its class, its effect cues and its behaviour
 * tree ask for. CheckAll picks one table row per object file, loads the models in parallel and
 * then checks them one after another on the calling thread. Check looks at the object itself and
 * leads on to CheckTree, which walks the leaves of the tree and compares each skill task with the
 * clips, the bones and the row of the skill being cast. CheckSkills ends the path by comparing the
 * skills found in the tree with those listed in the enemy table.
 */
#include "engine/motion/model.h"
#include "engine/trees/definition.h"
#include "game/battle/enemies/model_requirements.h"
#include "game/battle/skills/enemy/enemy_skill_reader.h"
#include "game/data/rows/fighters.h"
#include "game/run/tasks.h"
#include "pack/figures.h"
#include "pack/objects.h"
#include "pack/records.h"
#include "pack/table.h"

#include <future>
#include <set>

// Checks that each enemy's model has the clips and bones that the enemy's class, behaviour tree and effects use, and
// that the rows of its skills have all numbers that the skills read.
namespace pack {

using namespace engine;
using namespace game;

namespace {

struct ClipsAndBones {
    std::map<std::string, float> Clips; // length of each clip in seconds, by name
    std::set<std::string> Bones;
};

class EnemyChecks {
public:
    explicit EnemyChecks(Job& job) : m_Job(job) { RegisterTasks(m_Tasks); }

    void CheckAll()
    {
        std::map<std::string, const DRMonsterBase*> kinds; // key: name of the object with the behaviour tree
        for (const DRMonsterBase* row : m_Monsters) {
            const bool isMoved = row->MonsterType != EnemyType::NORMAL && row->MonsterType != EnemyType::OTHER;
            // emplace keeps the first row of an object, so the class name checked later is that
            // row's. CheckSkills goes through all rows with the same object again.
            if (isMoved && m_Job.Has("objects/Enemy/" + row->AssetName + ".json")) kinds.emplace(row->AssetName, row);
        }
        if (kinds.empty()) return; // return early, because building figures takes long
        const figures::Scripts scripts = figures::Scripts::Read(m_Job);
        const auto designs = ReadQuietly<figures::FigureDesigns>(m_Job, figures::FiguresFile);
        const auto handmade = figures::FindHandmadeModels(m_Job);
        // Must be declared after scripts and designs: the tasks hold a reference to the one and
        // pointers into the other. A future from std::async waits in its destructor, so the tasks
        // end before that data is destroyed, even if an exception leaves this method.
        std::vector<std::pair<const DRMonsterBase*, std::future<ClipsAndBones>>> bodies;
        for (const auto& [asset, row] : kinds) {
            const figures::FigureDesign* figure = designs.Find(asset);
            const auto found = handmade.find(asset);
            if (!figure && found == handmade.end()) continue; // another job reports the missing figure
            // Read here on the calling thread, so that the task gets the text and not m_Job. A
            // handmade model wins over a design of the same name.
            const std::string file = found == handmade.end() ? "" : m_Job.Read(found->second);
            bodies.emplace_back(
                row, std::async(std::launch::async, ReadClipsAndBones, asset, figure, std::cref(scripts), file));
        }
        // get() waits for the bodies in turn, so errors come in the order of the asset names,
        // whichever task ends first. It also throws again what a task threw.
        for (auto& [row, body] : bodies) Check(*row, body.get());
    }

private:
    // Runs on another thread. An empty handmade means that the figure is built from its design, so
    // figure must not be null then.
    static ClipsAndBones ReadClipsAndBones(const std::string& name, const figures::FigureDesign* figure,
                                           const figures::Scripts& scripts, const std::string& handmade)
    {
        const ModelData model =
            handmade.empty() ? figures::BuildFigure(name, *figure, scripts) : figures::ReadGltf(handmade);
        ClipsAndBones body;
        // If two clips share a name, emplace keeps the length of the first.
        for (const ClipData& clip : model.Clips) body.Clips.emplace(clip.Name, clip.Seconds);
        for (const auto& bone : model.Bones) body.Bones.insert(bone.Name);
        return body;
    }

    void Check(const DRMonsterBase& row, const ClipsAndBones& body)
    {
        const std::string file = "objects/Enemy/" + row.AssetName + ".json";
        Node object = ReadObject(m_Job, "Enemy/" + row.AssetName);
        // An empty name asks for nothing and passes. The lambda refers to object and body, so it
        // must not be kept after Check returns.
        const auto hasPart = [&](const std::string& part) {
            return part.empty() || body.Bones.contains(part) || object.FindInChildren(part);
        };
        for (const char* part : ModelPartsOf(row.ClassName)) {
            if (!hasPart(part)) m_Job.Error(file, 1, Format("{0} needs a bone or object {1}", row.ClassName, part));
        }
        if (const ComponentData* cues = object.FindComponent("SkillEffectControl")) {
            const Json* list = cues->Fields.Find("SkillEfffectMappingList");
            for (size_t i = 0; list && i < list->Members.size(); ++i) {
                const Json* node = list->Members[i].second.Find("Node");
                if (node && !hasPart(node->Text))
                    m_Job.Error(file, node->Line, Format("Node: there is no bone or object {0}", node->Text));
            }
        }
        const ComponentData* tree = object.FindComponent("Tree");
        // Without a Tree component or its field, the checks of clips and skills are left out.
        const Json* name = tree ? tree->Fields.Find("tree") : nullptr;
        if (name) CheckTree(row, NameInFolder("Trees/", name->Text + "."), body, hasPart);
    }

    void CheckTree(const DRMonsterBase& row, const std::string& name, const ClipsAndBones& body, const auto& hasPart)
    {
        std::vector<TreeProblem> problems; // ignored: the job that packs the tree reports them
        const auto read = [&](const std::string& file) -> std::optional<std::string> {
            return m_Job.Has("trees/" + file + ".json") ? std::optional(m_Job.Read("trees/" + file + ".json"))
                                                        : std::nullopt;
        };
        const auto definition = ReadTree(name, read, m_Tasks, problems);
        if (!definition) return;
        int skill = 0; // id of the skill that this part of the tree casts
        std::set<int> skills;
        // The order of the leaves matters: an equality task sets skill, and the tasks after it
        // belong to that skill until the next equality task. After a comparison with skill 6001, a
        // skill task is checked against row 6001.
        for (const auto& leaf : definition->Leaves) {
            const std::string file = "trees/" + definition->Files[size_t(leaf.File)] + ".json";
            if (leaf.Name == detail::EqualityTaskName) skills.insert(skill = SkillIdInLine(file, leaf.Line));
            auto* skillTask = dynamic_cast<ModelUser*>(leaf.Task.get());
            if (!skillTask) continue;
            ModelRequirements requirements;
            skillTask->GetRequirements(requirements);
            for (const std::string& clip : requirements.Clips) {
                if (!clip.empty() && !body.Clips.contains(clip))
                    m_Job.Error(file, leaf.Line, Format("{0}: {1} has no clip {2}", leaf.Name, row.AssetName, clip));
            }
            // The first clip is the main one, and only its length is compared with MinSeconds. If
            // the task names no clips, main is the end, and the duration in the skill's row is
            // compared further down instead.
            const auto main =
                requirements.Clips.empty() ? body.Clips.end() : body.Clips.find(requirements.Clips.front());
            // The tolerance of a millisecond absorbs the rounding of floats. The message rounds
            // the need up to hundredths, so 1.234 s is shown as 1.24 s and not as a length that
            // would still be too short.
            if (main != body.Clips.end() && main->second < requirements.MinSeconds - 1e-3f)
                m_Job.Error(file, leaf.Line,
                            Format("{0}: clip {2} of {1} lasts {3} s, but the skill needs {4} s", leaf.Name,
                                   row.AssetName, main->first, main->second,
                                   std::ceil(requirements.MinSeconds * 100) / 100));
            for (const std::string& part : requirements.Parts) {
                if (!hasPart(part))
                    m_Job.Error(file, leaf.Line,
                                Format("{0}: {1} has no bone or object {2}", leaf.Name, row.AssetName, part));
            }
            const DRMonsterSkill* skillRow = m_Skills.Find(skill);
            if (!skillRow) continue;
            // The task reads from a reader without a row, and Count() then tells how many numbers
            // it asked for.
            EnemySkillReader numbers;
            skillTask->Read(numbers);
            // The length is tested first, because the reference check indexes into OtherParams. A
            // row that is too short gets only the error about its length.
            if (skillRow->OtherParams.size() < numbers.Count())
                m_Skills.Error(skillRow, "OtherParams", "{0} needs {1} numbers", leaf.Name, int(numbers.Count()));
            else if (requirements.MonsterIdIndex >= 0)
                m_Skills.CheckReference(skillRow, "OtherParams",
                                        ToInt(skillRow->OtherParams[size_t(requirements.MonsterIdIndex)]),
                                        m_Monsters);
            if (requirements.Clips.empty() && skillRow->SkillDuration < requirements.MinSeconds - 1e-3f)
                m_Skills.Error(skillRow, "SkillDuration", "{0} needs at least {1} s", leaf.Name,
                               requirements.MinSeconds);
        }
        CheckSkills(row.AssetName, name, skills);
    }
    // Checks that the tree casts all skills of its enemies. The enemy's class casts those with priority 100 or more.
    void CheckSkills(const std::string& asset, const std::string& tree, const std::set<int>& cast)
    {
        // Several rows can share one object and so one tree, but each has its own list of skills.
        for (const DRMonsterBase* row : m_Monsters) {
            if (row->AssetName != asset) continue;
            for (const int id : row->Skill) {
                const DRMonsterSkill* skill = m_Skills.Find(id);
                if (skill && skill->SkillPriority < 100 && !cast.contains(id))
                    m_Monsters.Error(row, "Skill", "trees/{0}.json never casts {1}", tree, id);
            }
        }
    }
    int SkillIdInLine(const std::string& file, int line) // returns 6001 for a line with {"is": {"$Skill": 6001}}
    {
        const std::string text = m_Job.Read(file);
        const auto lines = Split(text, '\n');
        // Lines count from 1, and at() throws if the file has fewer.
        const std::string_view it = lines.at(size_t(line - 1));
        const size_t at = it.find("\"$Skill\": ");
        // The pattern is 10 characters long with its quotes and the space. atoi needs a terminated
        // string, hence the copy, and stops at the first character that is not a digit, so
        // "6001}}" gives 6001.
        return at == it.npos ? 0 : std::atoi(std::string(it.substr(at + 10)).c_str());
    }

    // Must stay the first member: members are initialised in this order, and the tables are built
    // from m_Job.
    Job& m_Job;
    Tasks m_Tasks;
    Table<DRMonsterBase> m_Monsters{m_Job};
    Table<DRMonsterSkill> m_Skills{m_Job};
};

}

void CheckEnemies(Job& job) { EnemyChecks(job).CheckAll(); }

}
