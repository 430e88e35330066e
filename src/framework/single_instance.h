#pragma once

/// Makes a service its class's `Instance`. A second one removes itself, and false is returned.
template<class Service> bool becomeInstance(Service* service) {
    if (Service::Instance) {
        service->enabled = false;
        service->removeSelf();
        return false;
    }
    Service::Instance = service;
    return true;
}
