#pragma once
#include "engine/base/scope.h"

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

namespace game {

enum class RedTagTypeEnum;

struct RedTagsUpdated {}; // an event: the dots may have changed

// The red dots that say "something can be done here", as a tree: a leaf is a question to a feature, a node above is
// lit while one below is. The shape comes from the table; forms bind their markers by View::Dot.
class RedTags {
public:
    using Answer = std::optional<bool>; // none: the node keeps its last state

    // A feature registers its questions in Init.
    void Check(int node, std::function<Answer()> question);
    void CheckRole(RedTagTypeEnum kind, std::function<Answer(int roleId)> question); // one node for each hero
    void CheckRole(int kind, std::function<Answer(int roleId)> question);

    void Init(); // builds the tree, when the features are there
    void OpenRedCheck();
    void CloseRedCheck();                      // during battles nobody asks
    void Refresh();                            // now
    void RefreshRedTag() { m_Refresh = true; } // soon: at most twice a second, in the lobby

    bool GetRedTag(int id) const;
    bool HasRedTagNode(int id) const { return m_Nodes.contains(id); }
    void UpdateRedTag(int id, bool state); // of a leaf; those above follow
    std::vector<int> Unasked() const;      // leaves about which nobody has a question, as numbered in the table

private:
    struct Node {
        std::vector<int> Parents, Children;
        bool IsLit = false;
    };
    void Add(int id, const std::vector<int>& parents);
    void Order();
    void SumUp();

    std::unordered_map<int, Node> m_Nodes;
    std::vector<int> m_Inner; // each after all below it
    std::vector<int> m_RoleIds;
    std::vector<std::pair<int, std::function<Answer()>>> m_Checks;
    std::vector<std::pair<int, std::function<Answer(int)>>> m_RoleChecks;
    bool m_IsInit = false, m_Refresh = false;
    float m_RefreshTime = 0; // since the last refresh, while checking
    engine::Scope m_Checking;
};

}
