#pragma once
#include "game/core/adverts.h"

// An advert channel whose result the test reports itself, at any time and any number of times.
struct HeldAdvert {
    game::AdvertAnswer Answer;

    HeldAdvert()
    {
        game::HasAdvert.AnswerWith(m_Answering, [] { return true; });
        game::ShowAds.AnswerWith(m_Answering,
                                 [this](game::AdvertAnswer answer, const std::string&, game::BattleModeEnum, int) {
                                     Answer = std::move(answer);
                                     return true;
                                 });
    }

private:
    engine::Scope m_Answering;
};
