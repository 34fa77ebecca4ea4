#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/core/SignalBus.h"
#include "engine/core/TypeName.h"

namespace Engine {

class Container;
class FrameLoop;
class Scoped;

enum class Need { Required, Optional };

// Ends what an object owns (tasks, subscriptions) while it is still whole, then deletes it.
struct EndThenDelete {
    template <class T>
    void operator()(T* object) const {
        if constexpr (std::is_base_of_v<Owner, T>) Ending(*object);
        delete object;
    }
    static void Ending(Owner& object);
};
template <class T>
using Own = std::unique_ptr<T, EndThenDelete>;

// A field that the scope fills before OnCreate: `Inject<InventoryManager> _inventoryManager;`, with an id
// `Inject<Factory> _robbers{"Robber"};`, or `{Need::Optional}`.
class InjectBase {
public:
    InjectBase(const InjectBase&) = delete;

protected:
    explicit InjectBase(const char* id, Need need);
    virtual void Fill(Container& scope) = 0;
    const char* _id;
    Need _need;

private:
    friend class Container;
    InjectBase* _next = nullptr;
};

template <class T>
class Inject : public InjectBase {
public:
    explicit Inject(const char* id = "", Need need = Need::Required) : InjectBase(id, need) {}
    explicit Inject(Need need) : InjectBase("", need) {}

    T* operator->() const { return _value; }
    T& operator*() const { return *_value; }
    T* Get() const { return _value; }
    explicit operator bool() const { return _value; }

private:
    void Fill(Container& scope) override;
    T* _value = nullptr;
};

// Makes and owns the services of a scope. A child scope sees its parent's; what it binds itself goes first.
class Container {
public:
    explicit Container(FrameLoop& loop, Container* parent = nullptr);
    ~Container();
    Container(const Container&) = delete;

    // One T for this scope, made when first asked for, known under its own type and the named interfaces.
    template <class T, class... Interfaces, class... Args>
    void Single(Args... args) {
        SingleWithId<T, Interfaces...>("", std::move(args)...);
    }
    template <class T, class... Interfaces, class... Args>
    void SingleWithId(std::string id, Args... args) {
        auto service = std::make_shared<Entry>();
        service->make = [service = service.get(), ... args = std::move(args)](Container& scope) {
            auto made = scope.Construct<T>([&](T* made) { service->value = made; }, args...);
            return Made(made.release(), [](void* value) { Own<T>(static_cast<T*>(value)); });
        };
        service->type = &typeid(T);
        Add<T, T>(id, service);
        (Add<T, Interfaces>(id, service), ...);
        _entries.push_back(std::move(service));
    }
    // The same, made by CreateEager in the order of the calls.
    template <class T, class... Interfaces, class... Args>
    void Eager(Args... args) {
        Single<T, Interfaces...>(std::move(args)...);
        _eager.push_back(_entries.back().get());
    }
    void CreateEager();

    // Something that somebody else owns.
    template <class T, class... Interfaces>
    void Instance(T& value, std::string id = "") {
        auto entry = std::make_shared<Entry>();
        entry->value = const_cast<std::remove_const_t<T>*>(&value);
        entry->type = &typeid(T);
        Add<T, T>(id, entry);
        (Add<T, Interfaces>(id, entry), ...);
        _entries.push_back(std::move(entry));
    }

    // Null when nothing is bound.
    template <class T>
    T* Find(std::string_view id = "") {
        return static_cast<T*>(Resolve(TypeNumber<std::remove_const_t<T>>(), id));
    }
    template <class T>
    T& Get(std::string_view id = "") {
        if (T* value = Find<T>(id)) return *value;
        ThrowMissing(TypeName<T>(), id);
    }
    // The outermost scope gets one when there is none.
    template <class T, class... Interfaces>
    T& GetOrAdd() {
        if (T* value = Find<T>()) return *value;
        Container* top = this;
        while (top->_parent) top = top->_parent;
        top->Single<T, Interfaces...>();
        return top->Get<T>();
    }

    // A new object with its fields filled, owned by the caller. OnCreate has run.
    template <class T, class... Args>
    Own<T> Make(Args&&... args) {
        return Construct<T>([](T*) {}, std::forward<Args>(args)...);
    }

    FrameLoop& Loop() const { return _loop; }
    Container* Parent() const { return _parent; }

    template <class Signal>
    void DeclareSignal() {
        _signals.Declare<Signal>();
    }
    template <class Signal>
    SignalBus& SignalsFor() {
        size_t type = TypeNumber<Signal>();
        Container* scope = this;
        while (scope->_parent && !scope->_signals.Declares(type)) scope = scope->_parent;
        return scope->_signals;
    }

    // Collects the Inject fields of the object under construction.
    class Construction {
    public:
        explicit Construction(Container& scope) : _scope(scope), _outer(std::exchange(current, this)) {}
        ~Construction() { current = _outer; }
        void FillFields();
        static Container& Scope();

    private:
        friend class InjectBase;
        static thread_local Construction* current;
        Container& _scope;
        Construction* _outer;
        InjectBase* _first = nullptr;
        InjectBase** _last = &_first;
    };

private:
    using Made = std::unique_ptr<void, void (*)(void*)>;
    struct Entry {
        void* value = nullptr;
        std::function<Made(Container&)> make;
        Made made{nullptr, nullptr};
        const std::type_info* type = nullptr;
        bool making = false;
    };
    struct Binding {
        std::shared_ptr<Entry> entry;
        void* (*cast)(void*);
    };

    template <class T, class Interface>
    void Add(const std::string& id, std::shared_ptr<Entry> entry) {
        using From = std::remove_const_t<T>;
        using To = std::remove_const_t<Interface>;
        _bindings[{TypeNumber<To>(), id}] = {std::move(entry), [](void* value) -> void* {
                                                 return static_cast<To*>(static_cast<From*>(value));
                                             }};
    }
    template <class T, class Announce, class... Args>
    Own<T> Construct(Announce announce, Args&&... args) {
        Construction construction(*this);
        Own<T> object(new T(std::forward<Args>(args)...));
        announce(object.get());  // so that services can refer to each other
        construction.FillFields();
        if constexpr (std::is_base_of_v<Owner, T>) Created(*object);
        return object;
    }
    static void Created(Owner& object);
    void* Resolve(size_t type, std::string_view id);
    void Create(Entry& entry);
    [[noreturn]] static void ThrowMissing(std::string_view type, std::string_view id);

    template <class T>
    friend class Inject;

    FrameLoop& _loop;
    Container* _parent;
    SignalBus _signals;
    std::map<std::pair<size_t, std::string>, Binding> _bindings;
    std::vector<std::shared_ptr<Entry>> _entries;
    std::vector<Entry*> _eager;
    std::vector<Entry*> _created;
};

template <class T>
void Inject<T>::Fill(Container& scope) {
    _value = scope.Find<T>(_id);
    if (!_value && _need == Need::Required) Container::ThrowMissing(TypeName<T>(), _id);
}

}  // namespace Engine
