/*
 * Loads the tuning values from the game's configuration and maps camera positions to yaw angles.
 * InitAssetData must run before GameConfig() is read, since the values are only defaults until
 * then.
 */
#include "game/data/config/game_config.h"

#include "engine/base/assets.h"
#include "game/core/asset_names.h"
#include "game/core/enums/battles.h"

namespace game {

using namespace engine;

int BattleConfigInfo::GetYAngleOffset(CameraPosType cameraPosType) const
{
    switch (cameraPosType) {
    case CameraPosType::FORT: return 225;
    case CameraPosType::BACK: return 45;
    case CameraPosType::LEFT: return 135;
    case CameraPosType::RIGHT: return 315;
    case CameraPosType::STRAIGHT_FORWARD: return 180;
    case CameraPosType::STRAIGHT_BACKWARD: return 0;
    case CameraPosType::STRAIGHT_LEFT: return 90;
    // The same direction as 270, but negative, so callers must not expect a range of 0 to 360.
    case CameraPosType::STRAIGHT_RIGHT: return -90;
    }
    Fail("unknown camera position {0}", cameraPosType);
}

void GameConfigComponent::InitAssetData()
{
    const auto name = AssetUtility::GetConfigAsset("game");
    const auto bytes = The<Assets>().Bytes(name);
    if (!bytes) Fail("{0} is missing", name);
    std::vector<Problem> problems;
    // Filled separately and moved in only after all checks, so a failed read leaves the current
    // configuration unchanged.
    game::GameConfigInfo info;
    ReadJson(*bytes, info, FieldCheck::All, &problems);
    if (!problems.empty()) Fail("{0}: {1}", name, Join(problems, ", ", &Problem::Text));
    m_GameConfigInfo = std::move(info);
}

const GameConfigInfo& GameConfig() { return The<GameConfigComponent>().GameConfigInfo(); }

}
