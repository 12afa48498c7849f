#pragma once
#include <vector>

namespace engine {

// A list whose entries add themselves when the program starts, whatever source file defines them. Used to register
// all classes that derive from a class template:
//
//     template <class T>
//     class Trick {
//         static inline const StaticRegistry<TrickMaker> Registered{{Make<T>}};
//         using Registration = Instantiated<Registered>;
//     };
template <class Entry>
class StaticRegistry {
public:
    explicit StaticRegistry(const Entry& entry) { List().push_back(entry); }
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
struct Instantiated {};

}
