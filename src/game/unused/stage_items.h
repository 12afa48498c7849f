#pragma once
#include "game/lobby/chapter_manager.h"
#include "game/ui/game_form.h"

#include <any>

// Cells for a page that lists chapters and stages. Nothing opens such a page yet.
namespace game {

class ChapterChapterItem : public View { // a cell for a chapter
public:
    using View::View;
    void SetShow(const VOChapterInfo& chapter, bool isSelect);

private:
    void Bind() override;
    int m_ChapterId = 0;
};

class StageItem : public View {
public:
    using View::View;
    void SetShow(const VOStageInfo& stage, bool isCurrent);

private:
    void Bind() override;
    void OnOpenStageDetailsRanksForm() const;
    VOStageInfo m_Stage;
};

class ChapterItem : public View { // the stages of a chapter; the list scrolls to the current one
public:
    using View::View;
    void SetShow(const std::vector<VOStageInfo>& stages, int difficulty);
};

struct StageDetailsRanksFormData {
    int StageType = 0;
    VOStageInfo StageInfo;
};

}
