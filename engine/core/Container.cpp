/*
 * Makes services when they are first asked for and destroys them in reverse. Resolve looks for a
 * binding by type number and id, from this scope up through its parents, and Create makes the
 * entry once. During a construction, Inject fields enter themselves in a list of the current
 * Construction, and FillFields then resolves them.
 */
#include "engine/core/Container.h"

#include <cxxabi.h>

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/core/Scoped.h"
#include "engine/core/TypeName.h"

namespace Engine {

size_t NextTypeNumber() {
    static std::atomic<size_t> next = 0;
    return next++;
}

std::string TypeName(const std::type_info& type) {
    // The demangled name is allocated with malloc, hence std::free; it is null on failure, and
    // then the raw name serves.
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                std::free);
    return name ? name.get() : type.name();
}

std::string ShortTypeName(const std::type_info& type) {
    std::string name = TypeName(type);
    // Looks for colons only before the template arguments: Engine::Own<Engine::Node> becomes
    // Own<Engine::Node>.
    size_t end = std::min(name.find('<'), name.size());
    size_t colons = name.rfind("::", end);
    return colons == std::string::npos ? name : name.substr(colons + 2);
}

void EndThenDelete::Ending(Owner& object) {
    // An object whose creation was never completed gets no OnDestroy. The hook runs before
    // EndOwned, so what the object owns is still there.
    if (auto* scoped = dynamic_cast<Scoped*>(&object); scoped && scoped->_created)
        Log::Guard("OnDestroy", [&] { scoped->OnDestroy(); });
    object.EndOwned();
}

InjectBase::InjectBase(const char* id, Need need) : _id(id), _need(need) {
    auto* construction = Container::Construction::current;
    if (!construction) throw std::logic_error("an Inject field outside of a scope");
    *construction->_last = this;
    // _last points at the pointer to be set next, so fields stay in order without a search.
    construction->_last = &_next;
}

thread_local Container::Construction* Container::Construction::current = nullptr;

void Container::Construction::FillFields() {
    for (auto* field = _first; field; field = field->_next) field->Fill(_scope);
}

Container& Container::Construction::Scope() {
    if (!current) throw std::logic_error("components and services are made by their scope");
    return current->_scope;
}

Container::Container(FrameLoop& loop, Container* parent) : _loop(loop), _parent(parent) {
    Instance(*this);
    // Only the root binds the loop and its clock; inner scopes find them through their parents.
    if (!parent) {
        Instance(loop);
        Instance<const Clock>(loop.clock);
    }
}

Container::~Container() {
    while (!_created.empty()) {
        // A service enters the list after those that its construction asked for, so the newest
        // must go first while these still live.
        Entry* newest = _created.back();
        _created.pop_back();
        newest->made.reset();
        newest->value = nullptr;
    }
}

void Container::CreateEager() {
    for (size_t i = 0; i < _eager.size(); ++i)
        if (!_eager[i]->value) Create(*_eager[i]);
}

void Container::Create(Entry& entry) {
    // Reached only while the entry has no value, so a second visit during the making means a
    // circle.
    if (entry.making)
        throw std::logic_error("services that need each other's constructor: " + TypeName(*entry.type));
    entry.making = true;
    try {
        entry.made = entry.make(*this);
        entry.making = false;
        _created.push_back(&entry);
    } catch (...) {
        entry.making = false;
        // The making may have set the value before it failed; cleared, the next request tries
        // again instead of getting a dead object.
        entry.value = nullptr;
        throw;
    }
}

void* Container::Resolve(size_t type, std::string_view id) {
    std::pair<size_t, std::string> key(type, id);
    for (Container* scope = this; scope; scope = scope->_parent) {
        auto found = scope->_bindings.find(key);
        if (found == scope->_bindings.end()) continue;
        Entry& entry = *found->second.entry;
        // Made in the scope that holds the binding, not in the one that asks, so inner scopes
        // share it and it outlives them.
        if (!entry.value) scope->Create(entry);
        return found->second.cast(entry.value);
    }
    return nullptr;
}

void Container::ThrowMissing(std::string_view type, std::string_view id) {
    std::string text = "nothing is bound for " + std::string(type);
    if (!id.empty()) text.append(" with the id ").append(id);
    throw std::logic_error(text);
}

void Container::Created(Owner& object) {
    if (auto* scoped = dynamic_cast<Scoped*>(&object)) {
        scoped->Create();
        scoped->_stepping = true;
    }
}

}  // namespace Engine
