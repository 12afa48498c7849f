#pragma once
#include "game/core/adverts.h"

// A store that has a film and waits: the test says how it ended, when and as often as it likes.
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
