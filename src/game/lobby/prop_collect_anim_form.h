#pragma once
#include "game/ui/game_form.h"
#include "game/ui/prop_collect_anim.h"

#include <any>
#include <map>

namespace game {

// Rewards that were given fly to the counters that receive them, all else into the bag. It lies over the lobby's
// pages and takes no touch.
class PropCollectAnimForm : public GameForm {
public:
    static std::any Sample();

private:
    struct Counter {
        ItemIdEnum Item;
        const char *Shown, *Image; // what fades in for the flight, and where in it the icons go
    };
    static const Counter Counters[];

    void Bind() override;
    void Opened() override;
    void PlayFlyAnimEvent(const PropCollectAnimEventArgs& event);
    void FlyIcons(const VOPropCollectAnimInfo& info, const Counter& counter);
    void FlyIntoBag(const VOPropCollectAnimInfo& info, int before); // so many go there before it
    void Await(const std::string& target);                          // something is on its way there
    void Land(const std::string& target);
    void Pulse(const std::string& image);

    std::map<std::string, int> m_Flights; // to each target
};

}
