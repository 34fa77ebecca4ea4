#pragma once

#include "engine/core/Log.h"
#include "sightframe/serialization/NetStream.h"

namespace Sightframe {

// Sections with a key each, so that nobody needs to know what the others write:
//   NetTable table(out);
//   for (const auto& [name, field] : fields) table.Add(name, [&] { field->SendData(out); });
//   table.Finish();
// Who writes nothing leaves no trace, nor does a table without sections. Who fails loses only their own section.
class NetTable {
public:
    explicit NetTable(NetWriter& out) : _out(out), _start(out.bytes.size()) { out.Fixed(uint16_t{0}); }

    template <class Key, class WriteBody>
    void Add(const Key& key, WriteBody&& write) {
        const size_t before = _out.bytes.size();
        _out.Put(key);
        const size_t length = _out.bytes.size(), body = length + 2;
        _out.Fixed(uint16_t{0});
        bool whole = false;
        Log::Guard("A section of a packet", [&] {
            write();
            constexpr size_t kMost = 0xFFFF;
            if (_out.bytes.size() - body > kMost || _count == kMost) throw StreamError("There is too much in it.");
            whole = true;
        });
        if (!whole || _out.bytes.size() == body) return _out.bytes.resize(before);
        _out.Patch(length, static_cast<uint16_t>(_out.bytes.size() - body));
        ++_count;
    }
    void Finish() { _count ? _out.Patch(_start, _count) : _out.bytes.resize(_start); }

    // Who reads too little or too much of a section doesn't hurt the next. Afterwards the first failure is raised.
    template <class Key, class ReadBody>
    static void Read(NetReader& in, ReadBody&& read) {
        std::exception_ptr failure;
        int patience = 8;
        for (auto left = in.Fixed<uint16_t>(); left > 0 && patience > 0; --left) {
            const Key key = in.Get<Key>();
            NetReader section(in.Take(in.Fixed<uint16_t>()));
            try {
                read(key, section);
            } catch (...) {
                if (!failure) failure = std::current_exception();
                --patience;
            }
        }
        if (failure) std::rethrow_exception(failure);
    }

private:
    NetWriter& _out;
    const size_t _start;
    uint16_t _count = 0;
};

}  // namespace Sightframe
