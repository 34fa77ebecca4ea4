#pragma once

#include "engine/core/Log.h"
#include "engine/core/Owner.h"
#include "sightframe/serialization/NetStream.h"

namespace Sightframe {

// Takes what came in piece by piece: one that fails doesn't keep the others from being taken, unless too many
// do. Raises the first failure in the end. A piece may end whoever takes them, and so the rest.
template <class Piece>
void TakeEach(const Ref<Owner> whose, int64_t count, Piece&& take) {
    std::exception_ptr failure;
    for (int patience = 8; whose && count > 0 && patience > 0; --count) {
        const auto action = take();  // what can't even be read ends it all
        try {
            action();
        } catch (...) {
            if (!failure) failure = std::current_exception();
            --patience;
        }
    }
    if (failure) std::rethrow_exception(failure);
}

// Sections with a key each, so that nobody needs to know what the others write:
//   NetTable table(out);
//   for (const auto& [name, field] : fields) table.Add(name, [&] { field->SendData(out); });
//   table.Finish();
// Who writes nothing leaves no trace, nor does a table without sections, unless they are to stay. Who fails
// loses only their own section.
class NetTable {
public:
    enum class Empty { Vanishes, Stays };
    explicit NetTable(NetWriter& out, Empty empty = Empty::Vanishes)
        : _out(out), _start(out.bytes.size()), _empty(empty) {
        out.Fixed(uint16_t{0});
    }

    template <class Key, class WriteBody>
    void Add(const Key& key, WriteBody&& write, Empty empty = Empty::Vanishes) {
        const size_t before = _out.bytes.size();
        _out.Put(key);
        const size_t length = _out.bytes.size(), body = length + 2;
        _out.Fixed(uint16_t{0});
        bool whole = false;
        Log::Guard("A section of a packet", [&] {
            write();
            constexpr size_t kMost = 0xFFFF;
            if (_out.bytes.size() - body > kMost || _count == kMost)
                throw StreamError("There is too much in it.");
            whole = true;
        });
        if (!whole || (_out.bytes.size() == body && empty == Empty::Vanishes))
            return _out.bytes.resize(before);
        _out.Patch(length, static_cast<uint16_t>(_out.bytes.size() - body));
        ++_count;
    }
    void Finish() {
        _count || _empty == Empty::Stays ? _out.Patch(_start, _count) : _out.bytes.resize(_start);
    }

    // Who reads too little or too much of a section doesn't hurt the next.
    template <class Key, class ReadBody>
    static void Read(const Ref<Owner>& whose, NetReader& in, ReadBody&& read) {
        TakeEach(whose, in.Fixed<uint16_t>(), [&] {
            Key key = in.Get<Key>();
            const BytesView body = in.Take(in.Fixed<uint16_t>());
            return [&read, body, key = std::move(key)] {
                NetReader section(body);
                read(key, section);
            };
        });
    }

private:
    NetWriter& _out;
    const size_t _start;
    const Empty _empty;
    uint16_t _count = 0;
};

}  // namespace Sightframe
