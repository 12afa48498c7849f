/*
 * Looks up rows for basic settings, forms, sounds, effects and the beginner's guide, each by id
 * except the basic settings and the first guide step.
 */
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/data/tables/require_rows.h"

namespace game {

// The settings are read from one fixed row, so callers pass no id.
const DRGameBasic& GetDRGameBasic() { return Rows<DRGameBasic>().Get(10000); }
const DRUIForm& GetDRUIForm(int id) { return Rows<DRUIForm>().Get(id); }
const DRUISound& GetDRUISound(int id) { return Rows<DRUISound>().Get(id); }
const DRMusic& GetDRMusic(int id) { return Rows<DRMusic>().Get(id); }
const DRGameSound& GetDRGameSound(int id) { return Rows<DRGameSound>().Get(id); }
const DRGameEffect& GetDRGameEffect(int id) { return Rows<DRGameEffect>().Get(id); }
const DRUIEffect& GetDRUIEffect(int id) { return Rows<DRUIEffect>().Get(id); }
const DRNewGuide& GetDRNewGuide(int id) { return Rows<DRNewGuide>().Get(id); }
const DRNewGuide& GetDRNewGuideFirst()
{
    // The first step is the first row in table order, not the one with the lowest id.
    return *RequireRows(Rows<DRNewGuide>().All(), "New新手引导表.xlsx找不到首步引导的数据！").front();
}

}
