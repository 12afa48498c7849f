#pragma once

namespace game {

void OfferInLobby(); // what is for sale has a button in the lobby, and some of it opens by itself

}
