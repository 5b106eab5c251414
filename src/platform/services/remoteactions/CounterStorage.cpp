/*
 * Keeps two lists of counters for each key, one by day and one by session, and converts them to
 * and from a compact binary file. The constructor loads the file, Store changes the counters in
 * memory, and Save has to be called to write them back. The sums stop at the first counter outside
 * their window, so they depend on the lists being ordered latest first.
 */
#include "platform/services/remoteactions/CounterStorage.h"

#include "engine/base/Files.h"

namespace Harrowen::Platform::RemoteActions {
namespace {

// These tags are part of the file format, so changing one makes existing files unreadable.
constexpr uint8_t LIST_START = 0x25, DAY_ITEM = 0x3E, DAY_END = 0x4D, SESSION_ITEM = 0x92, SESSION_END = 0xC9,
                  FILE_END = 0x8B;
constexpr size_t MaxDayCounters = 30, MaxSessionCounters = 10;

class CounterWriter {
public:
    std::string bytes;

    void Byte(uint8_t value) { bytes += char(value); }
    void Number(int64_t value) {
        // Writes eight bytes, lowest first. The cast to unsigned makes the shift well defined for
        // negative numbers too.
        for (int shift = 0; shift < 64; shift += 8) Byte(uint8_t(uint64_t(value) >> shift));
    }
    void Text(const std::string& text) {
        size_t length = text.size();
        // The length is stored in groups of seven bits, lowest first, with the high bit set while
        // more follow. A length of 300 becomes 0xAC 0x02.
        for (; length >= 0x80; length >>= 7) Byte(uint8_t(length | 0x80));
        Byte(uint8_t(length));
        bytes += text;
    }
    template <class Counters>
    void List(const Counters& counters, uint8_t item, uint8_t end) {
        for (const auto& counter : counters) {
            Byte(item);
            Number(counter.timeFrameValue);
            Number(counter.countValue);
        }
        Byte(end);
    }
};

class CounterReader {
public:
    explicit CounterReader(std::string_view bytes) : bytes(bytes) {}

    uint8_t Byte() { return uint8_t(Take(1)[0]); }
    int64_t Number() {
        uint64_t value = 0;
        for (int shift = 0; shift < 64; shift += 8) value |= uint64_t(Byte()) << shift;
        return int64_t(value);
    }
    std::string Text() {
        size_t length = 0;
        // Accepts at most five groups, which is 35 bits. A fifth byte that still announces another
        // one is an error.
        for (int shift = 0; shift < 35; shift += 7) {
            const uint8_t part = Byte();
            length |= size_t(part & 0x7F) << shift;
            if (part < 0x80) return std::string(Take(length));
        }
        throw std::runtime_error("a key is too long");
    }
    template <class Counters>
    void List(Counters& counters, uint8_t item) {
        // The first byte that isn't an item tag ends the list and is consumed here, so the next
        // read starts right after it.
        while (Byte() == item) {
            const int64_t time = Number();
            counters.push_back({time, Number()});
        }
    }

private:
    std::string_view Take(size_t size) {
        // Checked first because substr would silently return a shorter piece. Every read goes
        // through here, so a truncated file ends in an exception.
        if (size > bytes.size()) throw std::runtime_error("the file ends too early");
        const std::string_view taken = bytes.substr(0, size);
        bytes.remove_prefix(size);
        return taken;
    }

    std::string_view bytes;
};

}  // namespace

CounterStorage::CounterStorage(std::filesystem::path path, int64_t session, int64_t day, PlatformLogger log)
    : file(std::move(path)), currentSession(session), today(day), logger(std::move(log)) {
    try {
        holders = Deserialize(Engine::ReadFile(file).value_or(""));
    } catch (const std::exception& error) {
        // The assignment didn't happen in this case, so the object starts without counters.
        logger.LogError(std::string("Error to load counter file: ") + error.what());
    }
}

void CounterStorage::Count(Counters& counters, int64_t time, size_t most) {
    // Only the front is compared, as the current day or session can only be there.
    if (counters.empty() || counters.front().timeFrameValue != time) counters.push_front({time, 0});
    ++counters.front().countValue;
    // One call adds at most one counter, so removing a single one from the old end is enough.
    if (counters.size() > most) counters.pop_back();
}

void CounterStorage::Store(const std::string& key) {
    CounterHolder& holder = holders[key];
    Count(holder.days, today, MaxDayCounters);
    Count(holder.sessions, currentSession, MaxSessionCounters);
}

int64_t CounterStorage::CountOverDays(const std::string& key, int64_t days) const {
    const CounterHolder* holder = holders.Find(key);
    int64_t sum = 0;
    if (!holder) return sum;
    for (const Counter& day : holder->days) {
        // With today at 100 and days at 7, day 93 still counts and day 92 doesn't. That makes
        // eight calendar days, and 0 means today alone.
        if (today - day.timeFrameValue > days) break;
        sum += day.countValue;
    }
    return sum;
}

int64_t CounterStorage::CountOverSessions(const std::string& key, int64_t sessions) const {
    const CounterHolder* holder = holders.Find(key);
    int64_t sum = 0;
    if (!holder) return sum;
    for (const Counter& session : holder->sessions) {
        // Here the current session is part of the number: in session 10, a value of 3 covers
        // sessions 10, 9 and 8, and 0 covers none.
        if (currentSession - session.timeFrameValue >= sessions) break;
        sum += session.countValue;
    }
    return sum;
}

std::string CounterStorage::Serialize(const Holders& holders) {
    CounterWriter writer;
    for (const auto& [key, holder] : holders) {
        writer.Byte(LIST_START);
        writer.Text(key);
        writer.List(holder.days, DAY_ITEM, DAY_END);
        writer.List(holder.sessions, SESSION_ITEM, SESSION_END);
    }
    // Without keys the text stays empty, which Deserialize accepts as no counters.
    if (!holders.empty()) writer.Byte(FILE_END);
    return writer.bytes;
}

CounterStorage::Holders CounterStorage::Deserialize(std::string_view bytes) {
    Holders found;
    CounterReader reader(bytes);
    // The reader has its own view, so bytes keeps its full size and the first check matters only
    // for an empty file. Otherwise the loop ends at a byte other than LIST_START, normally
    // FILE_END.
    while (!bytes.empty() && reader.Byte() == LIST_START) {
        CounterHolder& holder = found[reader.Text()];
        // If a key occurs twice, the later entry replaces the earlier one instead of being
        // appended to it.
        holder = {};
        reader.List(holder.days, DAY_ITEM);
        reader.List(holder.sessions, SESSION_ITEM);
    }
    return found;
}

void CounterStorage::Save() const {
    try {
        Engine::ReplaceFile(file, Serialize(holders));
    } catch (const std::exception& error) {
        logger.LogError(std::string("Error to save counter file: ") + error.what());
    }
}

}  // namespace Harrowen::Platform::RemoteActions
