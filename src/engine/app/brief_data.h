#pragma once

namespace engine {

// Data of an entity that comes by the dozen. It is given back in the step after the entity was hidden, when the call
// that hid it is over; all other data stays until the next showing, for who fell can still be asked how he was.
struct BriefData {
    virtual ~BriefData() = default;
};

}
