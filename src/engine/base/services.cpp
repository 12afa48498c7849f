/*
 * Keeps two stacks behind The: the types whose constructors are running, and the functions that
 * destroy finished services. BeginCreation pushes a type, and AbortCreation or EndCreation pops
 * it. A service is recorded only after its constructor returns, so services first created by that
 * constructor come earlier in the list and are destroyed later.
 */
#include "engine/base/services.h"

#include "engine/base/asset_readers.h"
#include "engine/base/text.h"
#include "engine/base/type_names.h"

#include <cxxabi.h>

namespace engine {

std::string TypeName(std::type_index type)
{
    int status = 0;
    char* text = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
    std::string name = status == 0 ? text : type.name();
    // __cxa_demangle allocates its result with malloc. On failure it returns null, which free
    // accepts.
    std::free(text);
    return name;
}

namespace {
std::vector<const std::type_info*>& TypesInCreation()
{
    static std::vector<const std::type_info*> types;
    return types;
}

std::vector<void (*)()>& Ends()
{
    static std::vector<void (*)()> ends;
    return ends;
}
}

void detail::BeginCreation(const std::type_info& type)
{
    if (IsReadingAsset())
        Fail("{0} was used while reading an asset: move this to FinishOnGameThread", TypeName(type));
    for (const std::type_info* other : TypesInCreation()) {
        if (*other == type)
            Fail("{0} and {1} need each other while they are created", TypeName(type),
                 TypeName(*TypesInCreation().back()));
    }
    TypesInCreation().push_back(&type);
}

void detail::AbortCreation() { TypesInCreation().pop_back(); }

void detail::EndCreation(void (*end)())
{
    TypesInCreation().pop_back();
    Ends().push_back(end);
}

void EndServices()
{
    while (!Ends().empty()) {
        const auto end = Ends().back();
        // Removed before the call, so that a service created by a destructor is appended cleanly
        // and ended by this loop too.
        Ends().pop_back();
        end();
    }
}

}
