#pragma once
#include "game/core/adverts.h"

// An advert channel whose result the test reports itself, at any time and any number of times.
struct HeldAdvert {
    game::AdvertCallback Answer;

    HeldAdvert()
    {
        game::HasAdvert.SetHandler(m_Answering, [] { return true; });
        game::ShowAds.SetHandler(
            m_Answering, [this](game::AdvertCallback callback, const std::string&, game::BattleModeEnum, int) {
                Answer = std::move(callback);
                return true;
            });
    }

private:
    engine::Scope m_Answering;
};
