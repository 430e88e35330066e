#pragma once

/// SDL 2 stamps an event when the program gets round to reading it, which is late on a slow machine. After this call,
/// fingers, mouse and keys carry the time at which they moved, where an X server on this machine tells it. Nor is a
/// press lost that follows one which ended over another window. Call it before the first window opens.
void stampEventsWhenTheyHappen();
