#pragma once

namespace engine {

// Base of the data of entities that are shown in large numbers, such as bullets. This data is released in the step
// after the entity was hidden, when the call that hid it has returned. All other data is kept until the entity is
// shown again, because the game still queries heroes and enemies that have died.
struct ShortLivedData {
    virtual ~ShortLivedData() = default;
};

}
