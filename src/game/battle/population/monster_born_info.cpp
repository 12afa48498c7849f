/*
 * Lists the scene settings of a spawn group and converts them to plain data, in which object
 * references become names and positions.
 */
#include "game/battle/population/monster_born_info.h"

namespace game {

void MonsterBornInfo::Fields(engine::Archive& a)
{
    a("bornGroupObj", bornGroupObj)("bornType", bornType)("rallyPointObject", rallyPointObject);
    a("rallyType", rallyType)("clusterType", clusterType)("SeekDistance", SeekDistance);
    a("GnawCorpsePoint", GnawCorpsePoint);
}

MonsterBornRelatedInfo MonsterBornInfo::ToRelatedInfo(bool isStacked) const
{
    const auto name = [](const engine::PathRef<engine::SceneObject>& object) {
        return object ? object->Name() : std::string();
    };
    // A missing object gives a default position, just as it gives an empty name above.
    const auto place = [](const engine::PathRef<engine::SceneObject>& object) {
        return object ? object->Position() : Vec3();
    };
    MonsterBornRelatedInfo info{name(bornGroupObj), bornType, name(rallyPointObject), rallyType};
    // Unless isStacked is set, the waiting behaviour keeps its defaults, even if the scene sets
    // it.
    if (!isStacked) return info;
    info.clusterType = clusterType;
    info.clusterPoint = place(bornGroupObj);
    info.SeekDistance = SeekDistance;
    info.GnawCorpsePoint = place(GnawCorpsePoint);
    return info;
}

}
