#pragma once
#include "game/ui/game_form.h"
#include "game/ui/prop_collect_anim.h"

#include <any>
#include <map>

namespace game {

// Shows how granted rewards fly to their counters, or to the bag if they have no counter. The form is above the
// lobby's pages and ignores touches.
class PropCollectAnimForm : public GameForm {
public:
    static std::any Sample();

private:
    struct Counter {
        ItemIdEnum Item;
        // `Panel`: widget that fades in for the flight. Image: the part of it that the icons fly to.
        const char *Panel, *Image;
    };
    static const Counter Counters[];

    void Bind() override;
    void OnOpened() override;
    void PlayFlyAnimEvent(const PropCollectAnimEventArgs& event);
    void FlyIcons(const VOPropCollectAnimInfo& info, const Counter& counter);
    void FlyIntoBag(const VOPropCollectAnimInfo& info, int before); // `before`: number of icons that fly earlier
    // counts an icon that will fly to this target
    void BeginFlight(const std::string& target);
    void EndFlight(const std::string& target);
    void Pulse(const std::string& image);

    std::map<std::string, int> m_Flights; // for each target: number of icons that have not arrived yet
};

}
