/*
 * Lets each `Saved` property read and write one shared key store, which knows only ints, doubles
 * and strings. The overloads of `load` and `keep` choose by type how a value is stored.
 * `useKeyStore` must come before any access, since the pointer is null until then, and the store
 * must outlive its use.
 */
#include "engine/data/saved.h"
#include <algorithm>
#include <cfloat>

static KeyStore* store;
KeyStore& keyStore() { return *store; }
void useKeyStore(KeyStore& next) { store = &next; }

namespace {
bool load(const std::string& key, bool initial) { return store->getInt(key, initial) == 1; }
int load(const std::string& key, int initial) { return store->getInt(key, initial); }
double load(const std::string& key, double initial) { return store->getDouble(key, initial); }
float load(const std::string& key, float initial) {
    // A double beyond the range of float must not be converted: 1e300 becomes FLT_MAX first.
    return float(std::clamp<double>(store->getDouble(key, initial), -FLT_MAX, FLT_MAX));
}
std::string load(const std::string& key, const std::string& initial) { return store->getString(key, initial); }
DateTime load(const std::string& key, DateTime initial) {
    std::string text = store->getString(key, "");
    if (text.empty()) return initial;
    DateTime smallestUnlessRead;
    DateTime::read(text, smallestUnlessRead);
    return smallestUnlessRead;
}

void keep(const std::string& key, bool value) { store->setInt(key, value); }
void keep(const std::string& key, int value) { store->setInt(key, value); }
// Takes floats as well, because float to double is a promotion and so wins over int and bool.
void keep(const std::string& key, double value) { store->setDouble(key, value); }
void keep(const std::string& key, const std::string& value) { store->setString(key, value); }
void keep(const std::string& key, DateTime value) { store->setString(key, value.text()); }
}

template<class T> Saved<T>::Saved(SavedRules<T> rules, std::string key)
    : key(std::move(key)), rules(std::move(rules)) {}
// Fills the first member of `SavedRules`, so `initial` must stay first there.
template<class T> Saved<T>::Saved(std::string key, T initial) : key(std::move(key)), rules{std::move(initial)} {}
template<class T> Saved<T>::Saved(std::string key, std::function<T()> firstRead)
    : key(std::move(key)), rules{.firstRead = std::move(firstRead)} {}

template<class T> std::string Saved<T>::currentKey() const { return rules.keyEnding ? key + rules.keyEnding() : key; }

template<class T> bool Saved<T>::isStored() const {
    if constexpr (std::is_same_v<T, DateTime>) return !store->getString(currentKey(), "").empty();
    else return store->hasKey(currentKey());
}

// A first read stores its value through `set`, so `beforeWrite` applies to it, and then loads it
// like any other. For a missing key the cache goes before `fallback`, and that before `initial`.
template<class T> T Saved<T>::get() const {
    if (rules.firstRead && !isStored()) set(rules.firstRead());
    if (rules.cache) return *rules.cache = load(currentKey(), *rules.cache);
    return load(currentKey(), rules.fallback ? rules.fallback() : rules.initial);
}

// Cache and store get the same value: with a limit of 100, setting 150 puts 100 into both.
template<class T> void Saved<T>::set(const T& value) const {
    T stored = rules.beforeWrite ? rules.beforeWrite(value) : value;
    if (rules.cache) *rules.cache = stored;
    keep(currentKey(), stored);
}

template class Saved<bool>;
template class Saved<int>;
template class Saved<float>;
template class Saved<double>;
template class Saved<std::string>;
template class Saved<DateTime>;
