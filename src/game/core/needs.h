#pragma once
#include "engine/base/spelled.h"

#include <initializer_list>
#include <string>
#include <vector>

namespace game {

// What code names by number or name, so that the packer finds what is missing before a player does.
class Needs {
public:
    struct Ids {
        int First, Last;
        Ids(int id) : First(id), Last(id) {}
        Ids(int first, int last) : First(first), Last(last) {}
    };
    template <class Row>
    void Rows(std::initializer_list<Ids> ids) // Rows<DRGameEffect>({10017, {10101, 10106}})
    {
        for (const Ids range : ids) AllRows.push_back({engine::TypeName<Row>().substr(2), range});
    }
    void Child(const char* object, const char* child) { AllChildren.push_back({object, child}); } // below objects/

    struct RowNeed {
        std::string Table;
        Ids Range;
    };
    struct ChildNeed {
        std::string Object, Child;
    };
    std::vector<RowNeed> AllRows;
    std::vector<ChildNeed> AllChildren;
};

void StateNeeds(Needs& needs); // each folder's register.cpp has a function that is called here

}
