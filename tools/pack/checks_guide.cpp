/*
 * Follows the guide table from its first row along NextGuideId and compares the resulting chain
 * with a fixed order of milestone steps. CheckAll runs CheckChain once for the whole table and
 * then goes through the rows, where CheckPosition tests coordinates and CheckPath walks down the
 * widgets of a form from the UI packages. Rows off the chain get the same checks as those on it.
 */
#include "engine/base/lists.h"
#include "engine/gui/package.h"
#include "game/core/guide_events.h"
#include "game/data/rows/system.h"
#include "pack/packages.h"
#include "pack/table.h"

#include <set>

namespace pack {

using namespace engine;
using namespace game;

// Checks the guide for new players: its steps must form one chain, and the widgets that they point at must exist.
namespace {

class GuideChecks {
public:
    // m_Files is declared before m_Packages, so it is ready when m_Packages takes it. The empty
    // callback drops whatever is passed to it.
    explicit GuideChecks(Job& job)
        : m_Job(job), m_Packages(m_Files, [](const gui::FileLocation&, const std::string&) {})
    {}

    void CheckAll()
    {
        // CheckChain reads the first row, so the table must not be empty there.
        if (m_Steps.begin() == m_Steps.end()) return;
        CheckChain();
        for (const DRNewGuide* step : m_Steps) {
            CheckPath(step, "GuideShowTargetPath", step->GuideShowTargetPath);
            CheckPath(step, "GuideValidTargetPath", step->GuideValidTargetPath);
            if (step->IsShowDialog && step->TextId < 1)
                m_Steps.Error(step, "TextId", "the step shows a dialog, but has no text");
            CheckPosition(step, "DialogPosition", step->DialogPosition);
            CheckPosition(step, "RolePosition", step->RolePosition);
            if (step->GuideType == NewGuideType::HARD_CLICK && step->GuideValidTargetPath.empty())
                m_Steps.Error(step, "GuideValidTargetPath", "empty; expected the button that the player must press");
        }
    }

private:
    // Checks the position of the dialog or of the speaking hero. Positions are written for a screen of 720 × 1560.
    void CheckPosition(const DRNewGuide* step, const char* column, const Ints& position)
    {
        if (!step->IsShowDialog || position.size() != 2) return;
        const int x = position[0], y = position[1];
        // Both ranges leave out their upper end: 719,1559 passes, 720,0 does not.
        if (x < 0 || x >= 720 || y < 0 || y >= 1560)
            m_Steps.Error(step, column, "{0},{1}; expected a position on a screen of 720 × 1560", x, y);
    }

    void CheckChain()
    {
        std::vector<int> chain;
        int hard = 0;
        // The chain ends where NextGuideId finds no row.
        for (const DRNewGuide* step = *m_Steps.begin(); step; step = m_Steps.Find(step->NextGuideId)) {
            // Must come before push_back, or each step would find itself. The return keeps the
            // loop from running forever and also skips the checks below.
            if (Contains(chain, step->Id))
                return m_Steps.Error(step, "NextGuideId", "the steps form a loop: the chain leads back to this step");
            chain.push_back(step->Id);
            // The step is already in the chain here, so it may name itself.
            if (step->ResetGuideId > 0 && !Contains(chain, step->ResetGuideId))
                m_Steps.Error(step, "ResetGuideId", "step {0} is not before this step", step->ResetGuideId);
            const bool isHard =
                step->GuideType == NewGuideType::HARD_CLICK || step->GuideType == NewGuideType::HARD_LONG_TAP;
            // Any other step sets the count back to 0. Five hard steps in a row give the first
            // error at the fifth.
            hard = isHard ? hard + 1 : 0;
            if (hard > 4)
                m_Steps.Error(step, "GuideType", "more than four steps in a row that allow only one button");
        }
        for (const DRNewGuide* step : m_Steps) {
            const bool isOnIt = Contains(chain, step->Id);
            if (!isOnIt && step->Id != NewGuideId::SPECIAL_GUIDE_2)
                m_Steps.Error(step, "Id", "no other step leads to this step");
        }
        auto at = chain.begin(); // winning a stage skips all earlier guide steps, so check the order of the chain
        for (const int ended :
             {NewGuideId::PASS_1_1, NewGuideId::PASS_1_2, NewGuideId::PASS_1_3, NewGuideId::SIGNIN_UNLOCK,
              NewGuideId::SIGNIN_CLOSE, NewGuideId::PASS_1_4, NewGuideId::PASS_1_5, NewGuideId::FIRST_CHARGE_UNLOCK,
              NewGuideId::FIRST_CHARGE_CLOSE, NewGuideId::Farewell}) {
            // The search goes on from the last match, so a milestone that stands before an earlier
            // one of this list counts as missing. After a miss, at is the end and all later
            // searches would fail too, hence the return.
            at = std::find(at, chain.end(), ended);
            if (at == chain.end())
                return m_Steps.Error(*m_Steps.begin(), "NextGuideId",
                                     "step {0} is missing from the chain or too early", ended);
        }
    }

    // Checks the names on a widget's path up to the first list: the items of a list get their names from the code.
    void CheckPath(const DRNewGuide* step, const char* column, const Texts& path)
    {
        // path[0] names the form itself, so a shorter path has no widget below it to look up.
        if (path.size() < 2) return;
        std::shared_ptr<const gui::Node> form;
        for (const std::string& file : m_Job.List("ui", ".xml")) {
            if (!form && m_Packages.Has(Stem(file), path[0])) form = m_Packages.Find(Stem(file), path[0]);
        }
        // Points into form, which must stay alive during the walk.
        const gui::Node* at = form.get();
        for (size_t i = 1; at && at->Kind != gui::Kind::List && i < path.size(); ++i) {
            at = FindBelow(*at, path[i]);
            // A missing name makes at null and ends the loop, so a path gets one error at most.
            if (!at) m_Steps.Error(step, column, "{0} has no {1}", path[i - 1], path[i]);
        }
    }
    // Searches depth first, but goes only into children without a name. A button in a nameless
    // group is therefore found directly, while one in a named panel is found only if the path
    // lists the panel first.
    static const gui::Node* FindBelow(const gui::Node& node, const std::string& name)
    {
        for (const auto& child : node.Children) {
            if (child->Name == name) return child.get();
            if (const gui::Node* found = child->Name.empty() ? FindBelow(*child, name) : nullptr) return found;
        }
        return nullptr;
    }

    Job& m_Job;
    PackageFiles m_Files{m_Job};
    gui::Packages m_Packages;
    Table<DRNewGuide> m_Steps{m_Job};
};

}

void CheckGuide(Job& job) { GuideChecks(job).CheckAll(); }

}
