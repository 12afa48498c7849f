#pragma once
#include "engine/base/scope.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace game {

class QueryBase {
public:
    QueryBase(const QueryBase&) = delete;
    const char* Name() const { return m_Name; }
    virtual bool HasHandler() const = 0;

protected:
    explicit QueryBase(const char* name);
    ~QueryBase() = default;

private:
    const char* m_Name;
};

std::vector<std::string> UnhandledQueries(); // names of all queries that no feature handles at the moment

// A function that another feature implements. While no feature implements it, calls return the default value.
//  inline const Query<bool(int difficulty)> IsAdFree{"IsAdFree", false};
//  IsAdFree.SetHandler(m_Scope, [this](int difficulty) { return HasAdFreePack(difficulty); });
template <class>
class Query;

template <class R, class... A>
class Query<R(A...)> final : public QueryBase {
public:
    explicit Query(const char* name, R fallback = {}) : QueryBase(name), m_Fallback(std::move(fallback)) {}

    R operator()(A... arguments) const
    {
        const auto handler = m_Handler; // copied: the handler may end its own scope
        return handler ? (*handler)(arguments...) : m_Fallback;
    }
    // Sets the function that runs when this query is called. Valid until the scope ends or SetHandler is called
    // again.
    void SetHandler(engine::Scope& scope, std::function<R(A...)> handler) const
    {
        if (!scope.IsOpen()) return;
        auto newHandler = std::make_shared<std::function<R(A...)>>(std::move(handler));
        m_Handler = newHandler;
        scope.AtEnd([this, newHandler] {
            if (m_Handler == newHandler) m_Handler = nullptr;
        });
    }
    bool HasHandler() const override { return m_Handler != nullptr; }

private:
    R m_Fallback;
    mutable std::shared_ptr<std::function<R(A...)>> m_Handler;
};

}
