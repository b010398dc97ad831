import { Eye, EyeOff } from 'lucide-react'
import { useState } from 'react'
import { classes } from './classes.ts'
import { IconButton } from './icon-button.tsx'
import { Input, type InputProps } from './input.tsx'

interface PasswordInputProps extends Omit<InputProps, 'type'> {
  readonly showLabel?: string
  readonly hideLabel?: string
}

export function PasswordInput({
  showLabel = 'Show password',
  hideLabel = 'Hide password',
  className,
  ...others
}: PasswordInputProps) {
  const [isShown, setShown] = useState(false)
  return (
    <div className="relative">
      <Input type={isShown ? 'text' : 'password'} className={classes('pe-10', className)} {...others} />
      <span className="absolute inset-e-0 top-0">
        <IconButton label={isShown ? hideLabel : showLabel} onClick={() => setShown(!isShown)}>
          {isShown ? <EyeOff /> : <Eye />}
        </IconButton>
      </span>
    </div>
  )
}
