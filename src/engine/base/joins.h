#pragma once
#include <vector>

namespace engine {

// A list whose entries add themselves when the program starts, whatever source file defines them. Used to register
// all classes that derive from a class template:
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

// Makes the compiler create a static member of a class template. Without this, it only creates members that are used.
template <const auto&>
struct Made {};

}
