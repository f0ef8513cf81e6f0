#pragma once

// A window that shows running work is one of these too, by public inheritance. ClsVensterbasis then sees to it that
// Escape, the close box, Alt+F4 and the button that cancels all do the same.
class ILopendWerk
{
public:
    virtual ~ILopendWerk() = default;
    // Stops the work, or asks whether to. True: there is work, and the window stays until it has ended.
    virtual bool stopWerk() = 0;
};
