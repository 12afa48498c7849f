/*
 * Contains the small forms around the lobby: the moving background, the choice of chapters, the
 * clouds that hide a change of the map, and the mask for waits. The chapter list and the clouds
 * talk to the rest of the game through events, while ShowWaitingMask calls the mask form directly.
 */
#include "game/lobby/lobby_forms.h"

#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/lobby/chapter_events.h"
#include "game/lobby/chapter_manager.h"
#include "game/scene/scroll_edge_control.h"

namespace game {

constexpr UISoundId CloseChaptersSound = 80101;

using engine::Text;

void BackplaneForm::SetScroll(bool scroll)
{
    // The background is a hosted form that may not be there yet; then the call has no effect, and
    // LoadComplete tells when it is.
    if (const auto behind = At("bg3").Hosted())
        behind->ForEachInChildren<ScrollEdgeControl>([scroll](ScrollEdgeControl& edge) { edge.isScroll = scroll; });
}

void ChapterSelectForm::Bind() { BindCloseButton("btnReturn", CloseChaptersSound); }

void ChapterSelectForm::Refresh()
{
    const auto& manager = The<ChapterManager>();
    const auto chapters = manager.GetAllVOChapterInfo(StageDifficulty::Normal);
    const int newest = manager.GetHighestUnlockChapterId(StageDifficulty::Normal);
    int selected = 0;
    Widget& list = At("chapterList");
    list.SetCells(int(chapters.size()), [&](int i, Widget& cell) {
        const VOChapterInfo& chapter = chapters[size_t(i)];
        const bool isNewest = chapter.ChapterId == newest;
        if (isNewest) selected = i;
        const auto& stages = chapter.VOStageInfoList;
        const auto passed = std::count_if(stages.begin(), stages.end(), [](const VOStageInfo& stage) {
            return stage.StageState == StageState::Passed;
        });
        // The values are the page numbers of the cell: 0, 1 and 2. Locked is tested first, so it
        // outranks Newest.
        enum { Open, Newest, Locked };
        cell.SetPage(!chapter.IsUnlock ? Locked : isNewest ? Newest : Open);
        cell.At("landscape").SetPicture(chapter.Landscape);
        cell.At("icon").SetPicture(chapter.ChapterIcon);
        cell.At("chapter").SetText(chapter.ChapterName);
        // The lower limit of 1 avoids a division by zero for a chapter without stages. With 3 of
        // 12 stages passed, the bar shows 0.25.
        cell.At("progress").SetAmount(float(passed) / float(std::max<size_t>(stages.size(), 1)));
        cell.At("chapterIndex").SetText(Format("{0} / {1}", int(passed), int(stages.size())));
        // Captures plain values, because `chapters` is gone when the player clicks.
        cell.OnClick([this, isOpen = chapter.IsUnlock, id = chapter.ChapterId, isNewest] {
            PlayUISound(UISounds::ChapterOpens);
            if (!isOpen) return CommonUtility::FlyUIText(Text("text_chapter_1_prompt_unlockchapter"));
            // The map can only show the newest chapter.
            if (!isNewest) return CommonUtility::FlyUIText(Text("text_main_prompt_Clearance"));
            Fire(UISelectChapterEventArgs{id});
            CloseForm();
        });
    });
    // Scrolls only on the first fill, so a later refresh does not pull the list away from where
    // the player has moved it.
    if (IsFirstFill()) list.ScrollTo(selected);
}

void CloudAnimForm::Bind()
{
    On<UICloudAnimEventArgs>([this](const UICloudAnimEventArgs& event) {
        Widget& clouds = At("clouds");
        clouds.SetVisible(true);
        // After Close the clouds stay visible. Whoever closes them must fire Open later, or the
        // screen remains covered.
        if (event.CloudAni == UICloudAnimEventArgs::Close)
            clouds.Play("close", event.Callback);
        else
            clouds.Play("open", [shown = Ref(&clouds), then = event.Callback] {
                // The callback runs first and might destroy the form, so the clouds are held by a
                // Ref and checked before they are hidden.
                if (then) then();
                if (shown) shown->SetVisible(false);
            });
    });
}

void CloudAnimForm::OnOpened() { At("clouds").SetVisible(false); }

void MaskForm::MaskControlShow(bool isShown, MaskType type, float waitHideTime)
{
    // Indexed by MaskType, so the order must match the enum, and a new type needs a text here.
    static constexpr const char* texts[] = {"",
                                            "text_tips_adloading",
                                            "text_tips_charging",
                                            "text_upload_recovering",
                                            "text_Manualdownload_load",
                                            "text_Manualupload_load"};
    // Without this, the timer of an earlier mask would hide the new one too soon: shown at second
    // 0 and again at 15, a mask of 20 seconds would vanish at 20 instead of 35.
    if (m_Timer) m_Timer->Destroy();
    At("Tips").SetText(type == MaskType::NONE ? "" : Text(texts[size_t(type)]));
    Root().SetPage(isShown);
    if (isShown)
        m_Timer = m_Scope.After(
            waitHideTime, [this] { Root().SetPage(0); }, engine::Time::Real);
}

void ShowWaitingMask(bool isShown, MaskType type, float waitHideTime)
{
    // Does nothing while the mask form is not open.
    if (auto* form = The<engine::Forms>().Find<MaskForm>(UIFormId::MaskForm))
        form->MaskControlShow(isShown, type, waitHideTime);
}

}
