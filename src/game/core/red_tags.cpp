/*
 * Keeps a tree of nodes with one lit flag each, and works out the flags from the leaves up. Init
 * builds the nodes from the table and sorts the parents. Refresh runs the registered checks on the
 * leaves, then UpdateParents derives the parents' flags and fires RedTagsUpdated. OpenRedCheck
 * starts a routine that calls Refresh once an update is requested and enough time has passed.
 */
#include "game/core/red_tags.h"

#include "engine/app/tables.h"
#include "engine/base/clock.h"
#include "game/core/common_utility.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"

#include <algorithm>

namespace game {

namespace {
constexpr int FirstHeroRow = 10000; // table rows from this id on create one node for each hero
constexpr float Interval = 0.5f;    // minimum number of seconds between two updates of the red dots
}

// If a node is given two checks, both run in the order they were added, and the last non-empty
// result wins. Init keeps the checks, so features may add them before the tree exists.
void RedTags::Check(int node, std::function<CheckResult()> check) { m_Checks.emplace_back(node, std::move(check)); }
void RedTags::CheckRole(int kind, std::function<CheckResult(int)> check)
{
    m_RoleChecks.emplace_back(kind, std::move(check));
}
void RedTags::CheckRole(RedTagTypeEnum kind, std::function<CheckResult(int)> check)
{
    CheckRole(int(kind), std::move(check));
}

void RedTags::Init()
{
    m_Nodes.clear();
    m_RoleIds.clear();
    for (const DRNewRoleBase* role : GetDRRoleBaseCanUse()) m_RoleIds.push_back(role->Id);
    for (const DRRedTag* row : engine::Rows<DRRedTag>().All()) {
        if (row->Id < FirstHeroRow) {
            Add(row->Id, row->ParentId);
            continue;
        }
        // Each hero's copy is shifted by 10000 times the hero's position in m_RoleIds. At position
        // 2, row 10203 becomes node 30203 and its parent 10200 becomes 30200, while a parent 5
        // stays shared by all heroes.
        for (int hero = 0; hero < int(m_RoleIds.size()); ++hero) {
            std::vector<int> parents = row->ParentId;
            for (int& parent : parents) parent += parent >= FirstHeroRow ? FirstHeroRow * hero : 0;
            Add(row->Id + FirstHeroRow * hero, parents);
        }
    }
    SortParents();
    m_IsInit = m_Refresh = true;
}

void RedTags::Add(int id, const std::vector<int>& parents)
{
    m_Nodes.try_emplace(id);
    for (const int parent : parents) {
        if (parent < 1) continue;
        // Creates the parent if its own row comes later, so the order of rows does not matter.
        auto& children = m_Nodes[parent].Children;
        if (Contains(children, id)) continue;
        children.push_back(id);
        m_Nodes[id].Parents.push_back(parent);
    }
}

// Lists all parents so that each one follows its children. A cycle in the table is cut where it is found.
void RedTags::SortParents()
{
    m_Parents.clear();
    std::unordered_map<int, bool> seen;
    const std::function<void(int)> visit = [&](int id) {
        // Marking the node before visiting its children is what ends a cycle.
        if (std::exchange(seen[id], true)) return;
        for (const int child : m_Nodes[id].Children) visit(child);
        if (!m_Nodes[id].Children.empty()) m_Parents.push_back(id);
    };
    std::vector<int> ids;
    for (const auto& [id, node] : m_Nodes) ids.push_back(id);
    for (const int id : ids) visit(id);
}

void RedTags::OpenRedCheck()
{
    m_RefreshScope.Begin();
    m_RefreshScope.Run([this]() -> engine::Routine {
        for (;;) {
            co_await engine::NextFrame{};
            // A request made 0.2 seconds after a refresh stays pending until 0.5 seconds have
            // passed. Time counts only while this routine runs.
            if (m_Refresh && m_IsInit && m_RefreshTime >= Interval) Refresh();
            m_RefreshTime += engine::The<engine::Clock>().RealElapsed();
        }
    });
}

void RedTags::CloseRedCheck() { m_RefreshScope.End(); }

void RedTags::Refresh()
{
    // Cleared before the checks run, so that a request made by a check leads to another refresh.
    m_Refresh = false;
    m_RefreshTime = 0;
    const auto runCheck = [this](int id, const auto& check) {
        const auto node = m_Nodes.find(id);
        if (node == m_Nodes.end() || !node->second.Children.empty()) return;
        engine::TryCall("the red dot " + std::to_string(id % FirstHeroRow), [&] {
            if (const CheckResult result = check()) node->second.IsLit = *result;
        });
    };
    for (const auto& [kind, check] : m_RoleChecks) {
        for (int hero = 0; hero < int(m_RoleIds.size()); ++hero) {
            // The node id is built from the hero's position, but the check receives the role id.
            runCheck(CommonUtility::RoleId2RedTagId(hero, kind), [&] { return check(m_RoleIds[size_t(hero)]); });
        }
    }
    for (const auto& [id, check] : m_Checks) runCheck(id, check);
    UpdateParents();
}

void RedTags::UpdateParents()
{
    for (const int id : m_Parents) {
        Node& node = m_Nodes[id];
        // The children's flags are already final here, because m_Parents lists children first.
        node.IsLit = std::any_of(node.Children.begin(), node.Children.end(),
                                 [this](int child) { return m_Nodes[child].IsLit; });
    }
    engine::Fire(RedTagsUpdated{});
}

bool RedTags::GetRedTag(int id) const
{
    const auto node = m_Nodes.find(id);
    return node != m_Nodes.end() && node->second.IsLit;
}

void RedTags::UpdateRedTag(int id, bool state)
{
    const auto node = m_Nodes.find(id);
    // Parents are refused, because the next UpdateParents would overwrite their state.
    if (node == m_Nodes.end() || !node->second.Children.empty()) return;
    node->second.IsLit = state;
    UpdateParents();
}

std::vector<int> RedTags::LeavesWithoutCheck() const
{
    std::vector<int> ids;
    for (const DRRedTag* row : engine::Rows<DRRedTag>().All()) {
        const auto hasCheck = [id = row->Id](const auto& check) {
            // The table ids of hero rows are those of the hero at position 0, who stands for all
            // heroes here.
            return id == (id < FirstHeroRow ? check.first : CommonUtility::RoleId2RedTagId(0, check.first));
        };
        const auto node = m_Nodes.find(row->Id);
        if (node != m_Nodes.end() && node->second.Children.empty() &&
            std::none_of(m_Checks.begin(), m_Checks.end(), hasCheck) &&
            std::none_of(m_RoleChecks.begin(), m_RoleChecks.end(), hasCheck))
            ids.push_back(row->Id);
    }
    return ids;
}

}
