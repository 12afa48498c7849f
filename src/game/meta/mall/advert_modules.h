#pragma once
#include "game/meta/mall/mall_module.h"

// Goods that cost no money: for watching adverts or for playing time.
namespace game {

// Diamonds and item packs for watching an advert. Each can be taken several times a day, with a pause in between.
class VideoGiftModule : public MallModuleBase<DBVideoGiftInfo, VOVideoGiftInfo> {
public:
    static constexpr int FreeDiamonds = 8001;
    using MallModuleBase::MallModuleBase;

    std::vector<VOVideoGiftInfo> GetAllVOVideoInfo() const; // first diamonds, then packs of items
    // True if the player can watch an advert for these diamonds now. Ignores additional adverts that VIP grades
    // allow.
    bool HasRed(int diamondGiftId) const;
    void PlayVideo(const VOVideoGiftInfo& item, const std::string& pos);

    void OnLoaded() override;
    void Update() override;

private:
    DateTime GetCDTime(int goodsId) const; // end of the pause before the next purchase; DateTime(): no pause
};

// Daric's gift: a pack of items that the player gets for watching a number of adverts anywhere in the game.
class AdVideoExchangeGiftModule : public MallModuleBase<DBAdVideoExchangeGiftInfo, VOAdVideoGiftData> {
public:
    static constexpr int DaricGift = 100001;
    using MallModuleBase::MallModuleBase;

    bool HasGift(int goodsId) const; // true if the player can still get the pack
    bool IsPopup(int goodsId) const;
    void SetPopupData(int goodsId);
    int GetCurrentPlayNum(int goodsId) const;
    bool IsCanGetDaricGift() const;
    void PlayVideo(const VOAdVideoGiftData& item);
    // Opens the pack's page; grants the pack instead if enough adverts were watched and autoBuy is true.
    void OpenDaricGift(bool autoBuy);

    void OnLoaded() override;
    void Subscribe() override;

private:
    void Claim(const VOAdVideoGiftData& item);
};

// Gifts for playing time, one after the other. Time in battles is included.
class OnLineGiftModule : public MallModuleBase<DBOnLineGiftInfo, VOOnLineGiftInfo> {
public:
    using MallModuleBase::MallModuleBase;

    TimeSpan GetTimeSpan() const { return DBData.RemainingTime; }
    bool HasReward() const;
    VOOnLineGiftInfo GetVOOnLineInfo() const; // current gift; the last gift if all were taken
    void CollectGift(const VOOnLineGiftInfo& item);

    void OnLoaded() override;
    void Update() override;

protected:
    void BuySuccess(VOOnLineGiftInfo& goods) override;

private:
    void BeginGift(const DRRechargeLib& row);
};

}
