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

// What each load, showing, opening and fetch returns; safe to drop. It is never done inside the call that gave it.
class Loading {
public:
    Loading() = default; // done from the start
    explicit Loading(std::shared_ptr<detail::LoadState> state) : m_State(std::move(state)) {}

    bool IsDone() const { return !m_State || m_State->IsDone; } // answered, well or badly
    bool IsFailed() const { return m_State && m_State->IsFailed; }
    float Progress() const { return IsDone() ? 1 : m_State->Progress; }
    const std::string& Reason() const;

private:
    std::shared_ptr<detail::LoadState> m_State;
};

// The other end of a Loading: whoever does the work answers once. Dropped without a word it has failed.
class Answer {
public:
    Answer();
    engine::Loading Loading() const { return engine::Loading(m_Shared->State); }
    void Done() const { Give(true, {}); }
    void Fail(std::string reason) const { Give(false, std::move(reason)); }
    void SetProgress(float progress) const { m_Shared->State->Progress = progress; }
    bool IsGiven() const { return m_Shared->State->IsDone; }

private:
    struct Shared {
        std::shared_ptr<detail::LoadState> State = MakePooled<detail::LoadState>();
        ~Shared();
    };
    void Give(bool isGood, std::string reason) const;
    std::shared_ptr<Shared> m_Shared;
};

// Waits for many. Failures count as answers; the caller looks at them and decides.
class LoadGate {
public:
    explicit LoadGate(std::string purpose, float patience = 30); // real seconds without any new answer
    void Await(std::string name, Loading loading);
    Answer Await(std::string name); // by hand: Done() or Fail(reason)
    bool IsOpen() const;            // all answered; an empty gate is open
    float Progress() const;
    const std::vector<std::string>& Failures() const; // name and reason

private:
    struct Awaited {
        std::string Name;
        Loading What;
        bool IsCounted = false;
    };
    void Count() const;

    std::string m_Purpose;
    float m_Patience;
    mutable std::vector<Awaited> m_Awaited;
    mutable std::vector<std::string> m_Failures;
    mutable double m_LastAnswer;
    mutable int m_Open = 0; // still to be answered
};

}
