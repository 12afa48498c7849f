#pragma once
#include "game/core/engine_names.h"
#include "game/sdk/sdk_channel.h"

#include <list>
#include <string>

namespace game {

// What was asked of the platform and is not answered yet. Each request gets exactly one answer: the platform's, or
// Failed when its time is over.
class PlatformRequests {
public:
    enum class Kind { Video, Interstitial, Payment, Upload, Download };
    struct Request {
        int Id = 0;
        Kind Is = {};
        std::string Item; // of a payment: the store's name of the goods
        double Since = 0; // real time
    };

    int Begin(Kind kind, float seconds, SdkAnswer answer, const std::string& item = ""); // returns its id
    void Extend(int id, float seconds);                                                  // counted from now
    // False: it was answered before, or none of that kind is pending.
    bool End(int id, Outcome outcome, const std::string& message = "");
    bool End(Kind kind, Outcome outcome, const std::string& message = "");

    template <class F>
    const Request* Find(F isIt) const // the newest; null: none is pending
    {
        const Request* found = nullptr;
        for (const Pending& one : m_Pending) {
            if (isIt(one)) found = &one;
        }
        return found;
    }
    const Request* Find(Kind kind) const
    {
        return Find([kind](const Request& one) { return one.Is == kind; });
    }

private:
    struct Pending : Request {
        SdkAnswer Answer;
        Ref<engine::GameTimer> Limit;
    };
    Pending* Find(int id);

    std::list<Pending> m_Pending; // oldest first
    int m_LastId = 0;
    Scope m_Scope;
};

}
