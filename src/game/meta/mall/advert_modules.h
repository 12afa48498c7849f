#pragma once
#include "game/meta/mall/mall_module.h"

// Goods that cost no money: for adverts, and for time that is played.
namespace game {

// A pile of gems and packs of items, each some times a day, with a pause between.
class VideoGiftModule : public MallModuleBase<DBVideoGiftInfo, VOVideoGiftInfo> {
public:
    static constexpr int FreeGems = 8001;
    using MallModuleBase::MallModuleBase;

    std::vector<VOVideoGiftInfo> GetAllVOVideoInfo() const; // the gems first
    bool HasRed(int diamondGiftId) const;                   // it can be taken, without what VIP grades add
    void PlayVideo(const VOVideoGiftInfo& item, const std::string& pos);

    void Complete() override;
    void Update() override;

private:
    DateTime GetCDTime(int goodsId) const; // never: no pause
};

// A hero's pack for a number of adverts, wherever they were watched.
class AdVideoExchangeGiftModule : public MallModuleBase<DBAdVideoExchangeGiftInfo, VOAdVideoGiftData> {
public:
    static constexpr int DaricGift = 100001;
    using MallModuleBase::MallModuleBase;

    bool HasGift(int goodsId) const; // it was not taken yet
    bool IsPopup(int goodsId) const;
    void SetPopupData(int goodsId);
    int GetCurrentPlayNum(int goodsId) const;
    bool IsCanGetDaricGift() const;
    void PlayVideo(const VOAdVideoGiftData& item);
    void OpenDaricGift(bool autoBuy); // its page; or the gift itself, if all was watched and autoBuy says so

    void Complete() override;
    void Listen() override;

private:
    void Claim(const VOAdVideoGiftData& item);
};

// One gift after the other for the time that the game runs, battles too.
class OnLineGiftModule : public MallModuleBase<DBOnLineGiftInfo, VOOnLineGiftInfo> {
public:
    using MallModuleBase::MallModuleBase;

    TimeSpan GetTimeSpan() const { return DBData.RemainingTime; }
    bool HasReward() const;
    VOOnLineGiftInfo GetVOOnLineInfo() const; // the present one; when all are taken, the last
    void CollectGift(const VOOnLineGiftInfo& item);

    void Complete() override;
    void Update() override;

protected:
    void BuySuccess(VOOnLineGiftInfo& goods) override;

private:
    void Begin(const DRRechargeLib& row);
};

}
