#include "game/lobby/ads_form.h"

#include "game/core/adverts.h"
#include "game/core/asset_ids.h"
#include "game/lobby/ads_box.h"
#include "game/lobby/ads_reward_manager.h"
#include "game/sdk/reports.h"
#include "game/sdk/sdk_component.h"

namespace game {

static constexpr const char* Position = "广告宝箱";

void AdsForm::Bind()
{
    BindClick("btnReturn", UISounds::Close, [this] {
        Root().SetPage("state", 1);
        Fire(AdsBoxCameraLensZoom{false});
    });
    BindAdvertButton(
        "btnPlay", Position,
        [this] {
            Root().SetPage("state", 1); // hide the buttons, so that the player cannot leave before seeing the reward
            Fire(OpenAdsBox{The<AdsRewardManager>().TakeReward()});
        },
        [] { return The<AdsRewardManager>().IsRefreshBox(); });
}

void AdsForm::OnOpened()
{
    Root().SetPage("state", 0);
    if (!The<SDKComponent>().HasRewardedVideo()) return;
    Fire(AdReport{3, Position, true});
    The<SDKComponent>().CustomEvent("AdsBoxBtnShow", {{"AdsBoxBtnShow", "广告宝箱按钮展示"}, {"埋点位置", Position}});
}

}
