export interface SwitchToggleProps {
  label: string;
  isOn: boolean;
  onChange: (isOn: boolean) => void;
  name?: string;
  isDisabled?: boolean;
}

/** A switch that takes effect at once: the whole line is its target. */
export function SwitchToggle({ label, isOn, onChange, name, isDisabled }: SwitchToggleProps) {
  return (
    <label className="check">
      <input
        type="checkbox"
        role="switch"
        className="switch"
        name={name}
        checked={isOn}
        aria-checked={isOn}
        disabled={isDisabled}
        onChange={(event) => onChange(event.currentTarget.checked)}
      />
      {label}
    </label>
  );
}
