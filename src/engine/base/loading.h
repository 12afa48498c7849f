#pragma once
#include "engine/base/pool.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

namespace detail {
struct LoadState {
    bool IsDone = false, IsFailed = false;
    float Progress = 0;
    std::string Reason;
};
}

// The state of an operation that lasts several frames, such as loading an asset, showing an entity, opening a form or
// a web request. Callers may ignore it. It never finishes inside the call that returned it.
class Loading {
public:
    Loading() = default; // a default Loading is already done
    explicit Loading(std::shared_ptr<detail::LoadState> state) : m_State(std::move(state)) {}

    bool IsDone() const { return !m_State || m_State->IsDone; } // true also after the operation has failed
    bool IsFailed() const { return m_State && m_State->IsFailed; }
    float Progress() const { return IsDone() ? 1 : m_State->Progress; }
    const std::string& Reason() const;

private:
    std::shared_ptr<detail::LoadState> m_State;
};

// Sets the result of a Loading, as a promise does for its future. Only the first Succeed or Fail is used. The Loading
// fails if all copies of its LoadPromise are destroyed before that.
class LoadPromise {
public:
    LoadPromise();
    engine::Loading Loading() const { return engine::Loading(m_Shared->State); }
    void Succeed() const { SetResult(true, {}); }
    void Fail(std::string reason) const { SetResult(false, std::move(reason)); }
    void SetProgress(float progress) const { m_Shared->State->Progress = progress; }
    bool IsSet() const { return m_Shared->State->IsDone; }

private:
    struct Shared {
        std::shared_ptr<detail::LoadState> State = MakePooled<detail::LoadState>();
        ~Shared();
    };
    void SetResult(bool hasSucceeded, std::string reason) const;
    std::shared_ptr<Shared> m_Shared;
};

// Waits for several Loadings. A failed Loading counts as finished; the caller checks Failures.
class LoadGate {
public:
    // `timeout`: real seconds without a newly finished Loading after which all unfinished ones fail.
    explicit LoadGate(std::string purpose, float timeout = 30);
    void Await(std::string name, Loading loading);
    LoadPromise Await(std::string name); // this LoadGate stays closed until the result of the LoadPromise is set
    bool IsOpen() const;                 // true: all Loadings are finished, or the gate is empty
    float Progress() const;
    const std::vector<std::string>& Failures() const; // "name: reason" for each failure

private:
    struct Awaited {
        std::string Name;
        Loading Operation;
        bool IsCounted = false;
    };
    void CheckLoadings() const;

    std::string m_Purpose;
    float m_Timeout;
    mutable std::vector<Awaited> m_Awaited;
    mutable std::vector<std::string> m_Failures;
    mutable double m_LastFinishTime;
    mutable int m_Unfinished = 0; // number of unfinished Loadings
};

}
