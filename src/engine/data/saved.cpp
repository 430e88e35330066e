#include "engine/data/saved.h"

static KeyStore* store;
KeyStore& keyStore() { return *store; }
void useKeyStore(KeyStore& next) { store = &next; }

static bool load(const std::string& key, bool initial) { return store->getInt(key, initial); }
static int load(const std::string& key, int initial) { return store->getInt(key, initial); }
static float load(const std::string& key, float initial) { return store->getFloat(key, initial); }
static std::string load(const std::string& key, const std::string& initial) { return store->getString(key, initial); }
static DateTime load(const std::string& key, DateTime initial) {
    DateTime::read(store->getString(key, initial.text()), initial);
    return initial;
}
static void keep(const std::string& key, bool value) { store->setInt(key, value); }
static void keep(const std::string& key, int value) { store->setInt(key, value); }
static void keep(const std::string& key, float value) { store->setFloat(key, value); }
static void keep(const std::string& key, const std::string& value) { store->setString(key, value); }
static void keep(const std::string& key, DateTime value) { store->setString(key, value.text()); }

template<class T> Saved<T>::Saved(std::string key, T initial) : key(std::move(key)), initial(std::move(initial)) {}
template<class T> Saved<T>::Saved(std::string key, std::function<T()> firstRead)
    : key(std::move(key)), firstRead(std::move(firstRead)) {}
template<class T> T Saved<T>::get() const {
    if (firstRead && !store->hasKey(key)) set(firstRead());
    return load(key, initial);
}
template<class T> void Saved<T>::set(const T& value) const { keep(key, value); }

template class Saved<bool>;
template class Saved<int>;
template class Saved<float>;
template class Saved<std::string>;
template class Saved<DateTime>;
