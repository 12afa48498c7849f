#pragma once

namespace game {

namespace TeamId { // of the player's teams. The story's missions need two
enum : int { Main, StoryGuards, StorySearchers, HardStages };
}

}
