#include "engine/gui/package.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/system.h"
#include "pack/table.h"
#include "pack/texts.h"

#include <set>

namespace pack {

using namespace engine;
using namespace game;

// The guide for new players: one chain in which nobody gets stuck, and each thing that it points at is there.
namespace {

class PackageFiles : public gui::PackageSource {
public:
    explicit PackageFiles(Job& job) : m_Job(job) {}
    std::optional<std::string> Read(const std::string& package) override
    {
        const std::string file = "ui/" + package + ".xml";
        return m_Job.Has(file) ? std::optional(m_Job.Read(file)) : std::nullopt;
    }

private:
    Job& m_Job;
};

class GuideChecks {
public:
    explicit GuideChecks(Job& job)
        : m_Job(job), m_Texts(ReadTextKeys(job)), m_Packages(m_Files, [](const gui::Spot&, const std::string&) {})
    {}

    void All()
    {
        if (m_Steps.begin() == m_Steps.end()) return;
        Chain();
        for (const DRNewGuide* step : m_Steps) {
            m_Steps.Need(step, "PrevGuideId", step->PrevGuideId, m_Steps);
            Conditions<NewGuideStartConditionTypeEnum>(step, "StartGuideCondition", step->StartGuideCondition);
            Conditions<NewGuideCompleteConditionTypeEnum>(step, "CompleteGuideCondition",
                                                          step->CompleteGuideCondition);
            Path(step, "GuideShowTargetPath", step->GuideShowTargetPath);
            Path(step, "GuideValidTargetPath", step->GuideValidTargetPath);
            if (!step->CompleteAction.empty()) Form(step, "CompleteAction", step->CompleteAction.back());
            if (step->IsShowDialog && !m_Texts.contains("plot" + std::to_string(step->TextId)))
                m_Steps.Error(step, "TextId", "there is no text plot{0}", step->TextId);
            if (step->GuideType == NewGuideType::HARD_CLICK && step->GuideValidTargetPath.empty())
                m_Steps.Error(step, "GuideValidTargetPath", "it could never be done");
        }
    }

private:
    void Chain()
    {
        std::vector<int> way;
        int hard = 0;
        for (const DRNewGuide* step = *m_Steps.begin(); step; step = m_Steps.Find(step->NextGuideId)) {
            if (std::find(way.begin(), way.end(), step->Id) != way.end())
                return m_Steps.Error(step, "NextGuideId", "the chain leads back to it");
            way.push_back(step->Id);
            m_Steps.Need(step, "NextGuideId", step->NextGuideId, m_Steps);
            if (step->ResetGuideId > 0 && std::find(way.begin(), way.end(), step->ResetGuideId) == way.end())
                m_Steps.Error(step, "ResetGuideId", "{0} does not come before it", step->ResetGuideId);
            const bool isHard =
                step->GuideType == NewGuideType::HARD_CLICK || step->GuideType == NewGuideType::HARD_LONG_TAP;
            hard = isHard ? hard + 1 : 0;
            if (hard > 4) m_Steps.Error(step, "GuideType", "more than four in a row in which he may press one thing");
        }
        for (const DRNewGuide* step : m_Steps) {
            const bool isOnIt = std::find(way.begin(), way.end(), step->Id) != way.end();
            if (!isOnIt && step->Id != NewGuideId::SPECIAL_GUIDE_2) m_Steps.Error(step, "Id", "no step leads to it");
        }
        auto at = way.begin(); // a victory skips what stands before its step
        for (const int ended :
             {NewGuideId::PASS_1_1, NewGuideId::PASS_1_2, NewGuideId::PASS_1_3, NewGuideId::SIGNIN_UNLOCK,
              NewGuideId::SIGNIN_CLOSE, NewGuideId::PASS_1_4, NewGuideId::PASS_1_5, NewGuideId::FIRST_CHARGE_UNLOCK,
              NewGuideId::FIRST_CHARGE_CLOSE, NewGuideId::Farewell}) {
            at = std::find(at, way.end(), ended);
            if (at == way.end())
                return m_Steps.Error(*m_Steps.begin(), "NextGuideId", "{0} is not in its place", ended);
        }
    }

    template <class Type>
    void Conditions(const DRNewGuide* step, const char* column, const TextLists& conditions)
    {
        for (const Texts& words : conditions) {
            const auto type = words.empty() ? std::nullopt : FromName<Type>(words[0]);
            const std::string name = words.empty() ? "" : words[0];
            if (!type) {
                m_Steps.Error(step, column, "there is no condition \"{0}\"", name);
                continue;
            }
            const size_t wanted = name == "StagePass" || name == "RoleLevel" ? 3
                                  : name.ends_with("Form")                   ? 2
                                  : name == "MenuIndex"                      ? 2
                                                                             : 1;
            if (words.size() != wanted)
                m_Steps.Error(step, column, "{0} wants {1} words behind it", name, int(wanted) - 1);
            else if (name.ends_with("Form"))
                Form(step, column, words[1]);
            else if (name == "MenuIndex" && !FromName<MenuPanelIndexEnum>(words[1]))
                m_Steps.Error(step, column, "the lobby has no page {0}", words[1]);
            else if (name == "StagePass")
                m_Steps.Need(step, column, ToInt(words[2]), m_Stages);
            else if (name == "RoleLevel")
                m_Steps.Need(step, column, ToInt(words[1]), m_Heroes);
        }
    }

    void Form(const DRNewGuide* step, const char* column, const std::string& name)
    {
        const auto id = FormByName(name);
        if (!id || !m_Forms.Find(int(*id))) m_Steps.Error(step, column, "there is no form {0}", name);
    }

    // As far as the first list, whose cells code names.
    void Path(const DRNewGuide* step, const char* column, const Texts& path)
    {
        if (path.empty()) return;
        if (path.size() < 2) return m_Steps.Error(step, column, "a form and something in it were expected");
        Form(step, column, path[0]);
        std::shared_ptr<const gui::Node> form;
        for (const std::string& file : m_Job.List("ui", ".xml")) {
            if (!form && m_Packages.Has(Stem(file), path[0])) form = m_Packages.Find(Stem(file), path[0]);
        }
        const gui::Node* at = form.get();
        for (size_t i = 1; at && at->Kind != gui::Kind::List && i < path.size(); ++i) {
            at = Below(*at, path[i]);
            if (!at) m_Steps.Error(step, column, "{0} has no {1}", path[i - 1], path[i]);
        }
    }
    static const gui::Node* Below(const gui::Node& node, const std::string& name)
    {
        for (const auto& child : node.Children) {
            if (child->Name == name) return child.get();
            if (const gui::Node* found = child->Name.empty() ? Below(*child, name) : nullptr) return found;
        }
        return nullptr;
    }

    Job& m_Job;
    const TextKeys m_Texts;
    PackageFiles m_Files{m_Job};
    gui::Packages m_Packages;
    Table<DRNewGuide> m_Steps{m_Job};
    Table<DRUIForm> m_Forms{m_Job};
    Table<DRChapterStage> m_Stages{m_Job};
    Table<DRNewRoleBase> m_Heroes{m_Job};
};

}

void CheckGuide(Job& job) { GuideChecks(job).All(); }

}
