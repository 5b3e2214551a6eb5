#include "framework/rx/observable.h"

namespace Brindle::Host::Rx::Observable {

Stream<Unit> WaitForTrue(Function<bool()> predicate)
{
    return ObserveEveryValueChanged(std::move(predicate)).IsTrue().ToUnit();
}
Stream<Unit> WaitForFalse(Function<bool()> predicate)
{
    return ObserveEveryValueChanged(std::move(predicate)).IsFalse().ToUnit();
}

}
