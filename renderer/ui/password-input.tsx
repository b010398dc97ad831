/*
 * A password field with a button that shows or hides its text. It starts hidden, and the choice is
 * kept in the component, so a newly mounted field is hidden again.
 */
import { Eye, EyeOff } from 'lucide-react'
import { useState } from 'react'
import { classes } from './classes.ts'
import { common } from './common-labels.ts'
import { IconButton } from './icon-button.tsx'
import { Input, type InputProps } from './input.tsx'
import { useT } from './language.ts'

/**
 * `type` is excluded because the button controls it: `others` is spread last, so a `type` in it
 * would override the toggle.
 */
export function PasswordInput({ className, ...others }: Omit<InputProps, 'type'>) {
  const t = useT()
  const [isShown, setShown] = useState(false)
  return (
    <div className="relative">
      <Input
        type={isShown ? 'text' : 'password'}
        data-keeps-scan // it may come from a card or a key that types
        className={classes('pe-10', className)}
        {...others}
      />
      <span className="absolute inset-e-0 top-0">
        <IconButton
          label={t(isShown ? common.hidePassword : common.showPassword)}
          onClick={() => setShown(!isShown)}
        >
          {isShown ? <EyeOff /> : <Eye />}
        </IconButton>
      </span>
    </div>
  )
}
