#pragma once

namespace game {

struct BattleStartedResponseEventArgs {}; // the fight begins: the entrance is over

}
