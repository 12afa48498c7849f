#pragma once

namespace game {

// Adds lobby buttons for the shop's offers, and the offers that open by themselves.
void AddLobbyOffers();

}
