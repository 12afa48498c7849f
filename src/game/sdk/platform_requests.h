#pragma once
#include "game/core/engine_names.h"
#include "game/sdk/sdk_channel.h"

#include <list>
#include <string>

namespace game {

// Requests to the platform that have no result yet. Each request ends exactly once: with the platform's result, or
// with Failed when its time is over.
class PlatformRequests {
public:
    enum class Kind { Video, Interstitial, Payment, Upload, Download };
    struct Request {
        int Id = 0;
        Kind Type = {};
        std::string Item;     // for payments: the store's name of the goods
        double StartTime = 0; // when the request began, in seconds of real time
    };

    // Starts a request that fails after `seconds` without a result. Returns its id.
    int Begin(Kind kind, float seconds, SdkCallback callback, const std::string& item = "");
    void Extend(int id, float seconds); // sets a new time limit: the request fails if `seconds` pass without a result
    // False: the request has already ended, or no request of this kind is pending.
    bool End(int id, Outcome outcome, const std::string& message = "");
    bool End(Kind kind, Outcome outcome, const std::string& message = "");

    template <class F>
    const Request* Find(F matches) const // the newest matching request; null: no match
    {
        const Request* found = nullptr;
        for (const Pending& one : m_Pending) {
            if (matches(one)) found = &one;
        }
        return found;
    }
    const Request* Find(Kind kind) const
    {
        return Find([kind](const Request& one) { return one.Type == kind; });
    }

private:
    struct Pending : Request {
        SdkCallback Callback;
        Ref<engine::GameTimer> Timeout;
    };
    Pending* Find(int id);

    std::list<Pending> m_Pending; // requests without a result, oldest first
    int m_LastId = 0;
    Scope m_Scope;
};

}
