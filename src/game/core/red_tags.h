#pragma once
#include "engine/base/scope.h"

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

namespace game {

enum class RedTagTypeEnum;

struct RedTagsUpdated {}; // event: red dots may have changed

// Red dots mark pages and buttons where the player can do something. They form a tree, defined by the table RedTag:
// each leaf calls a check function of a feature, and a parent is lit while one of its children is. Forms show a node
// with View::BindRedDot.
class RedTags {
public:
    using CheckResult = std::optional<bool>; // empty: the node keeps its state

    // Sets the function that decides whether a node shows its red dot. Features call this in Init.
    void Check(int node, std::function<CheckResult()> check);
    // calls `check` for each hero
    void CheckRole(RedTagTypeEnum kind, std::function<CheckResult(int roleId)> check);
    void CheckRole(int kind, std::function<CheckResult(int roleId)> check);

    void Init();                               // builds the tree of red dots; called after all features are created
    void OpenRedCheck();                       // starts the automatic updates of the red dots
    void CloseRedCheck();                      // stops the automatic updates; called when a battle begins
    void Refresh();                            // updates all nodes immediately
    void RefreshRedTag() { m_Refresh = true; } // updates all nodes within half a second, in the lobby only

    bool GetRedTag(int id) const;
    bool HasRedTagNode(int id) const { return m_Nodes.contains(id); }
    void UpdateRedTag(int id, bool state);       // sets a leaf and updates its parents
    std::vector<int> LeavesWithoutCheck() const; // table ids of the leaves that have no check function

private:
    struct Node {
        std::vector<int> Parents, Children;
        bool IsLit = false;
    };
    void Add(int id, const std::vector<int>& parents);
    void SortParents();
    void UpdateParents();

    std::unordered_map<int, Node> m_Nodes;
    std::vector<int> m_Parents; // nodes with children, sorted: each node comes after its children
    std::vector<int> m_RoleIds;
    std::vector<std::pair<int, std::function<CheckResult()>>> m_Checks;
    std::vector<std::pair<int, std::function<CheckResult(int)>>> m_RoleChecks;
    bool m_IsInit = false, m_Refresh = false;
    float m_RefreshTime = 0; // seconds since the last refresh
    engine::Scope m_RefreshScope;
};

}
