#pragma once

// Each way to pay and to earn, killed before each single operation on files that it makes; then the game starts
// again. True: nobody ever lacked a price without its goods, or a reward that he could not take once more.
bool Deals();
