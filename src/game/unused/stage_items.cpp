/*
 * Fills the cells of a list of chapters and stages and handles their clicks. ChapterItem hands
 * each stage to a StageItem, which keeps a copy, since its click handler needs the data later. A
 * chapter cell keeps just the id for its event. SetShow must therefore run before a click means
 * anything.
 */
#include "game/unused/stage_items.h"

#include "engine/app/forms.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/lobby/chapter_events.h"
#include "game/save/views/pictures.h"
#include "game/sdk/reports.h"

namespace game {

void ChapterChapterItem::Bind()
{
    BindClick("", UISounds::ChapterOpens, [this] {
        Fire(UISelectChapterEventArgs{m_ChapterId});
        The<engine::Forms>().Close(UIFormId::ChapterSelectForm);
    });
}

void ChapterChapterItem::SetShow(const VOChapterInfo& chapter, bool isSelect)
{
    m_ChapterId = chapter.ChapterId;
    Root().SetPage("state", isSelect);
    // Takes IsUnlock as it is: the page for true stands for an unlocked chapter, despite the
    // controller's name.
    Root().SetPage("lock", chapter.IsUnlock);
    At("icon.icon").SetPicture(chapter.ChapterIcon);
    At("chapterName").SetText(chapter.ChapterName);
    At("value").SetText(Format("EPISODE  {0}", chapter.ChapterId));
}

void StageItem::Bind()
{
    BindClick("", [this] { OnOpenStageDetailsRanksForm(); });
}

void StageItem::SetShow(const VOStageInfo& stage, bool isCurrent)
{
    m_Stage = stage;
    Root().SetPage("ani", isCurrent);
    Root().SetPage("state", stage.StageState);
    At("stageIcon").SetPicture(Pictures::Monster(stage.MonsterExhibitID));
    At("number").SetText(stage.StageTitle);
}

void StageItem::OnOpenStageDetailsRanksForm() const
{
    const bool isOpen = m_Stage.StageState != StageState::Locked;
    PlayUISound(isOpen ? UISounds::Dismissed : UISounds::Refused);
    // A locked stage tells the player what is missing. The report below goes out in both cases,
    // and isOpen tells them apart.
    if (!isOpen) CommonUtility::FlyUIText(The<ChapterManager>().CheckStageUnlockStatus(m_Stage.StageId));
    Fire(ClickReport{m_Stage.SdkReportIndex, Format("{0}难度：{1}", m_Stage.StageTitle, m_Stage.StageDifficulty),
                     isOpen});
}

// The current stage must have the highest unlocked id and the state Unlocked. If the third stage
// matches, current is 2. If none matches, it stays 0 and the list scrolls to its start.
void ChapterItem::SetShow(const std::vector<VOStageInfo>& stages, int difficulty)
{
    const int newest = The<ChapterManager>().GetUnlockedHighestStageId(difficulty);
    int current = 0;
    FillList("StageGroup", stages, [&](Widget& cell, const VOStageInfo& stage, int index) {
        const bool isCurrent = stage.StageId == newest && stage.StageState == StageState::Unlocked;
        if (isCurrent) current = index;
        ViewOf<StageItem>(cell).SetShow(stage, isCurrent);
    });
    At("StageGroup").ScrollTo(current);
}

}
