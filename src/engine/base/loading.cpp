/*
 * Carries the results of lasting operations from LoadPromise to Loading through a shared state,
 * and lets a LoadGate wait for several of them. Nothing calls back: the gate polls its Loadings
 * when it is asked whether it is open, how far it is or what failed. A timeout therefore takes
 * effect only at such a query.
 */
#include "engine/base/loading.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/services.h"

namespace engine {

const std::string& Loading::Reason() const
{
    static const std::string none;
    return m_State ? m_State->Reason : none;
}

LoadPromise::LoadPromise() : m_Shared(MakePooled<Shared>()) {}

LoadPromise::Shared::~Shared()
{
    // Runs when the last copy of the promise is gone. Loadings share only the State, so they do
    // not delay this and can still read the result.
    if (State->IsDone) return;
    State->IsDone = State->IsFailed = true;
    State->Reason = "ended without a result";
}

void LoadPromise::SetResult(bool hasSucceeded, std::string reason) const
{
    detail::LoadState& state = *m_Shared->State;
    if (state.IsDone) return; // only the first result is used
    state.Reason = std::move(reason);
    state.IsFailed = !hasSucceeded;
    state.IsDone = true;
}

LoadGate::LoadGate(std::string purpose, float timeout)
    : m_Purpose(std::move(purpose)), m_Timeout(timeout), m_LastFinishTime(The<Clock>().WallTime())
{}

void LoadGate::Await(std::string name, Loading loading)
{
    // Restarts the clock of an idle gate. Otherwise, with a timeout of 30, a Loading added after
    // 40 idle seconds could fail at the first check.
    if (m_Unfinished == 0) m_LastFinishTime = The<Clock>().WallTime();
    m_Awaited.push_back({std::move(name), std::move(loading)});
    ++m_Unfinished;
}

LoadPromise LoadGate::Await(std::string name)
{
    LoadPromise promise;
    Await(std::move(name), promise.Loading());
    return promise;
}

void LoadGate::CheckLoadings() const
{
    if (m_Unfinished == 0) return;
    const double now = The<Clock>().WallTime();
    const auto finish = [&](Awaited& awaited, const std::string& reason) {
        awaited.IsCounted = true;
        --m_Unfinished;
        if (reason.empty()) return;
        m_Failures.push_back(awaited.Name + ": " + reason);
        Log(Level::Warning, "{0}: {1}", m_Purpose, m_Failures.back());
    };
    for (Awaited& awaited : m_Awaited) {
        if (awaited.IsCounted || !awaited.Operation.IsDone()) continue;
        m_LastFinishTime = now;
        // An empty reason means success to `finish`, so a failure without a reason needs the
        // substitute text.
        finish(awaited, !awaited.Operation.IsFailed()        ? ""
                        : awaited.Operation.Reason().empty() ? "failed"
                                                             : awaited.Operation.Reason());
    }
    // A Loading that finished in the loop above has just reset the time, which gives the others a
    // full timeout again.
    if (m_Unfinished == 0 || now - m_LastFinishTime < m_Timeout) return;
    for (Awaited& awaited : m_Awaited) {
        if (!awaited.IsCounted) finish(awaited, Format("no answer for {0} seconds", m_Timeout));
    }
}

bool LoadGate::IsOpen() const
{
    CheckLoadings();
    return m_Unfinished == 0;
}

float LoadGate::Progress() const
{
    CheckLoadings();
    if (m_Awaited.empty()) return 1;
    float sum = 0;
    // Counted items add 1 even if they timed out: one of these and one at 0.5 give 0.75.
    for (const Awaited& awaited : m_Awaited) sum += awaited.IsCounted ? 1 : awaited.Operation.Progress();
    return sum / float(m_Awaited.size());
}

const std::vector<std::string>& LoadGate::Failures() const
{
    CheckLoadings();
    return m_Failures;
}

}
