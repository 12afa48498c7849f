#pragma once

namespace game {

namespace TeamId { // ids of the player's teams; story missions need two at the same time
enum : int { Main, StoryGuards, StorySearchers, HardStages };
}

}
