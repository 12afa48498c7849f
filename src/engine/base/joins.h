#pragma once
#include <vector>

namespace engine {

// A list that nobody keeps: its entries join it when the program starts, wherever their sources lie. For classes that
// are one of a kind by what they derive from:
//
//     template <class T>
//     class Trick {
//         static inline const Joins<TrickMaker> Joined{{Make<T>}};
//         using Is = Made<Joined>;
//     };
template <class Entry>
class Joins {
public:
    explicit Joins(const Entry& entry) { List().push_back(entry); }
    static const std::vector<Entry>& All() { return List(); }

private:
    static std::vector<Entry>& List()
    {
        static std::vector<Entry> list;
        return list;
    }
};

// A template's static member comes into being only when somebody names it.
template <const auto&>
struct Made {};

}
